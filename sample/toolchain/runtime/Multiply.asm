; Routines that every program may call. The linker adds this file only to programs that use it.

.data
factor:  .ds 1          ; for multiply: one number here, the other in W
product: .ds 2          ; low byte first
count:   .ds 1

.code
; product = W * factor
multiply:
        clrf    product
        clrf    product+1
        movwf   count
        incf    count,F
next:   decfsz  count,F
        goto    add
        ret
add:    movfw   factor
        addwf   product,F
        btfsc   STATUS,0
        incf    product+1,F
        goto    next

STATUS  .equ    3
