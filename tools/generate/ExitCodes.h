#pragma once

// The exit codes of generate and otpmaker. If generate fails, the IDE shows the name of the exit code; for
// codes below -9, it only shows that generate has failed.
enum TExitCode {
    IMAGES_BUILT = 0,
    ARGUMENT_OVER = -1,
    ARGUMENT_LESS = -2,
    HEX_OPENERROR = -4,    // the ".hex" file cannot be written
    MTP_COPYERROR = -5,    // the ".mtp" or ".otp" image cannot be written
    CDS_OPENERROR = -7,    // the input cannot be read
    OBJ_CREATERROR = -8,   // the ".obj" image cannot be written
    NO_MEMORY = -40,       // out of memory, or the device ID is too long
    INPUT_TOO_SHORT = -41, // the input is incomplete, or has fewer bytes than the ROM has words
};
