; The results of C functions, and the left operand and result of the routines for long numbers; low byte
; first. ISR_SaveData and ISR_RestoreData save and restore them.

.data
op1:    .ds 1
op2:    .ds 1
op3:    .ds 1
op4:    .ds 1
