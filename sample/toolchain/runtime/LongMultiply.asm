; op = op * arg, in 32 bits. For shorter numbers, the high bytes may contain any value.

.include "sysdef.inc"

.data
product: .ds 4

.code
multiply4:
        clrf    product
        clrf    product+1
        clrf    product+2
        clrf    product+3
factorBit:
        bcf     STATUS,CARRY
        rrf     arg4,F
        rrf     arg3,F
        rrf     arg2,F
        rrf     arg1,F
        btfss   STATUS,CARRY
        goto    doubleOp
        movfw   op1
        addwf   product,F
        movfw   op2
        btfsc   STATUS,CARRY
        incfsz  op2,W           ; 0 means 256: adding it would change neither sum nor carry
        addwf   product+1,F
        movfw   op3
        btfsc   STATUS,CARRY
        incfsz  op3,W
        addwf   product+2,F
        movfw   op4
        btfsc   STATUS,CARRY
        incfsz  op4,W
        addwf   product+3,F
doubleOp:
        bcf     STATUS,CARRY
        rlf     op1,F
        rlf     op2,F
        rlf     op3,F
        rlf     op4,F
        movfw   arg1
        iorwf   arg2,W
        iorwf   arg3,W
        iorwf   arg4,W
        btfss   STATUS,ZERO
        goto    factorBit
        movfw   product
        movwf   op1
        movfw   product+1
        movwf   op2
        movfw   product+2
        movwf   op3
        movfw   product+3
        movwf   op4
        ret
