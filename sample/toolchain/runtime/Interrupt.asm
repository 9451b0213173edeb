; What interrupt functions in C call first and last: the program that they interrupt finds its registers as
; they were. The routines with "_5" keep only two bytes of op.

.include "sysdef.inc"

.data
keptW:      .ds 1
keptStatus: .ds 1
keptFsr:    .ds 1
keptDpl:    .ds 1
keptDph:    .ds 1
keptOp:     .ds 4

.code
_ISR_SaveData?117:
        movwf   keptW
        movfw   op3             ; leaves the flags alone
        movwf   keptOp+2
        movfw   op4
        movwf   keptOp+3
        movfw   keptW
_ISR_SaveData_5?117:
        movwf   keptW
        swapf   STATUS,W        ; so does this
        movwf   keptStatus
        movfw   FSR
        movwf   keptFsr
        movfw   DPL
        movwf   keptDpl
        movfw   DPH
        movwf   keptDph
        movfw   op1
        movwf   keptOp
        movfw   op2
        movwf   keptOp+1
        ret

_ISR_RestoreData?817:
        movfw   keptOp+2
        movwf   op3
        movfw   keptOp+3
        movwf   op4

_ISR_RestoreData_5?817:
        movfw   keptOp
        movwf   op1
        movfw   keptOp+1
        movwf   op2
        movfw   keptDph
        movwf   DPH
        movfw   keptDpl
        movwf   DPL
        movfw   keptFsr
        movwf   FSR
        swapf   keptStatus,W
        movwf   STATUS
        swapf   keptW,F
        swapf   keptW,W
        ret
