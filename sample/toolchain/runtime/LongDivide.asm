; op = op / arg and op = op % arg, in 32 bits. The routines with an "s" are for signed numbers.
; Calls are at most two levels deep, because some chips have only six levels for the whole program.

.include "sysdef.inc"

.data
rest:   .ds 4
bits:   .ds 1                   ; how many bits of the quotient are missing
sign:   .ds 1                   ; of the result, in bit 7

.code
divide4s:
        movfw   op4
        xorwf   arg4,W
        movwf   sign
        btfsc   op4,7
        call    negateOp
        btfsc   arg4,7
        call    negateArg
        call    divide4
        btfss   sign,7
        ret
negateOp:
        comf    op1,F
        comf    op2,F
        comf    op3,F
        comf    op4,F
        incf    op1,F
        btfsc   STATUS,ZERO
        incf    op2,F
        btfsc   STATUS,ZERO
        incf    op3,F
        btfsc   STATUS,ZERO
        incf    op4,F
        ret

remainder4s:
        movfw   op4
        movwf   sign
        btfsc   op4,7
        call    negateOp
        btfsc   arg4,7
        call    negateArg
        call    divide4
        call    takeRest
        btfsc   sign,7
        goto    negateOp
        ret

negateArg:
        comf    arg1,F
        comf    arg2,F
        comf    arg3,F
        comf    arg4,F
        incf    arg1,F
        btfsc   STATUS,ZERO
        incf    arg2,F
        btfsc   STATUS,ZERO
        incf    arg3,F
        btfsc   STATUS,ZERO
        incf    arg4,F
        ret

remainder4:
        call    divide4
takeRest:
        movfw   rest
        movwf   op1
        movfw   rest+1
        movwf   op2
        movfw   rest+2
        movwf   op3
        movfw   rest+3
        movwf   op4
        ret

; Shifts the dividend out of op at the top, and the quotient into op at the bottom.
divide4:
        clrf    rest
        clrf    rest+1
        clrf    rest+2
        clrf    rest+3
        movlw   32
        movwf   bits
quotientBit:
        bcf     STATUS,CARRY
        rlf     op1,F
        rlf     op2,F
        rlf     op3,F
        rlf     op4,F
        rlf     rest,F
        rlf     rest+1,F
        rlf     rest+2,F
        rlf     rest+3,F
        btfsc   STATUS,CARRY    ; rest has 33 bits, so it is larger than arg
        goto    subtractArg
        movfw   arg1
        subwf   rest,W
        movfw   arg2
        btfss   STATUS,CARRY
        incfsz  arg2,W
        subwf   rest+1,W
        movfw   arg3
        btfss   STATUS,CARRY
        incfsz  arg3,W
        subwf   rest+2,W
        movfw   arg4
        btfss   STATUS,CARRY
        incfsz  arg4,W
        subwf   rest+3,W
        btfss   STATUS,CARRY
        goto    nextBit
subtractArg:
        movfw   arg1
        subwf   rest,F
        movfw   arg2
        btfss   STATUS,CARRY
        incfsz  arg2,W
        subwf   rest+1,F
        movfw   arg3
        btfss   STATUS,CARRY
        incfsz  arg3,W
        subwf   rest+2,F
        movfw   arg4
        btfss   STATUS,CARRY
        incfsz  arg4,W
        subwf   rest+3,F
        incf    op1,F
nextBit:
        decfsz  bits,F
        goto    quotientBit
        ret
