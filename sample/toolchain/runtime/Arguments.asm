; The right operand of the routines for long numbers, low byte first.

.data
arg1:   .ds 1
arg2:   .ds 1
arg3:   .ds 1
arg4:   .ds 1
