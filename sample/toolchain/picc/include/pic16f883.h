// Registers that all chips of this compiler have. To use another chip, add a header for it to this folder.
#pragma once

static volatile unsigned char STATUS @ 0x03;
static volatile unsigned char FSR @ 0x04;
static volatile bit CARRY @ (0x03 * 8) + 0;
static volatile bit ZERO @ (0x03 * 8) + 2;
