// Programs include this file to use the registers of their chip.
#pragma once
#include <pic.h>
