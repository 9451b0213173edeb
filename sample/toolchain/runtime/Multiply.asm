; Routines that every program may call; only what it uses becomes part of it.

.data
factor:  .ds 1          ; of multiply: put one number here, the other into W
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
