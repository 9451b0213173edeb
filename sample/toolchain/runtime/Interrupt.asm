; What interrupt functions in C call first and last: the program that they interrupt finds its registers as
; they were. Those with "_5" were made to keep two bytes of op only, which is too few as soon as somebody
; calculates with long numbers: they do the same.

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
_ISR_SaveData_5?117:
        movwf   keptW
        swapf   STATUS,W        ; leaves the flags alone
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
        movfw   op3
        movwf   keptOp+2
        movfw   op4
        movwf   keptOp+3
        ret

_ISR_RestoreData?817:
_ISR_RestoreData_5?817:
        movfw   keptOp
        movwf   op1
        movfw   keptOp+1
        movwf   op2
        movfw   keptOp+2
        movwf   op3
        movfw   keptOp+3
        movwf   op4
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
