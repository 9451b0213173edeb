; Interrupt functions in C call ISR_SaveData first and ISR_RestoreData last, so that the interrupted program
; finds its registers unchanged. The names with "_5" belong to a version that saves only two bytes of op. This
; is not enough for calculations with long numbers, so here they save four bytes, too.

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
        swapf   STATUS,W        ; does not change the flags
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
