; What C functions give back, and the left operand and result of the routines for long numbers; low byte first.
; A pair of interrupt routines keeps them.

.data
op1:    .ds 1
op2:    .ds 1
op3:    .ds 1
op4:    .ds 1
