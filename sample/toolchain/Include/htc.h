// The registers of the chip that the program is compiled for.
#pragma once

#ifdef _Brant02
#include "Velmor_Brant02.h"
#endif
