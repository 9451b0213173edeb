// The registers of the chip that "--chip" names.
#pragma once
#ifdef _16F883
#include <pic16f883.h>
#endif
