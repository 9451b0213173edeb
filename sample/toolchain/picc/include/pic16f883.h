// Registers that the compiler's chips have in common. Who programs another chip puts its header here.
#pragma once

static volatile unsigned char STATUS @ 0x03;
static volatile unsigned char FSR @ 0x04;
static volatile bit CARRY @ (0x03 * 8) + 0;
static volatile bit ZERO @ (0x03 * 8) + 2;
