; Reaction timer: the timer interrupt counts ticks until somebody presses the key on port A.
; The best time of all rounds stays in "best".

STATUS  .equ    3
PORTA   .equ    5
PORTB   .equ    6
KEY     .equ    0               ; bit of port A, 1 while pressed
LAMP    .equ    7               ; bit of port B
CARRY   .equ    0               ; bit of STATUS

.data
ticks:  .ds     1
best:   .ds     1
keptW:  .ds     1               ; the interrupt routine keeps W and STATUS here
keptS:  .ds     1

.code
.org 0
        goto    main

.org 4                          ; interrupt
        movwf   keptW
        swapf   STATUS,W
        movwf   keptS
        incf    ticks,F
        swapf   keptS,W
        movwf   STATUS
        swapf   keptW,F
        swapf   keptW,W
        reti

main:
        movlw   0xFF
        movwf   best
round:
        clrf    ticks
        bsf     PORTB,LAMP      ; go!
wait:
        btfss   PORTA,KEY
        goto    wait
        bcf     PORTB,LAMP
        movfw   best
        subwf   ticks,W
        btfsc   STATUS,CARRY    ; no borrow: not faster than the best
        goto    round
        movfw   ticks
        movwf   best
        goto    round

.end
