#pragma once

// The IDE shows a message for each of these errors.
enum TExitCode {
    IMAGES_BUILT = 0,
    ARGUMENT_OVER = -1,
    ARGUMENT_LESS = -2,
    HEX_OPENERROR = -4,  // the ".hex" file cannot be written
    MTP_COPYERROR = -5,  // the ".mtp" or ".otp" image cannot be written
    CDS_OPENERROR = -7,  // the input cannot be read
    OBJ_CREATERROR = -8, // the ".obj" image cannot be written
    NO_MEMORY = -40,
    INPUT_TOO_SHORT = -41,
};
