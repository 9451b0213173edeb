// What programs include: the chip's registers.
#pragma once
#include <pic.h>
