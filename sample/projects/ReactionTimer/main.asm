; Reaction timer: the lamp on port B lights, and the timer interrupt counts ticks until somebody presses the
; key on port A. The best time of all rounds stays in "best".

.include "Brant02.inc"

KEY     .equ    PA0             ; 1 while pressed
LAMP    .equ    PB7

.data
ticks:  .ds     1
best:   .ds     1
keptW:  .ds     1               ; the interrupt routine saves W and STATUS here
keptS:  .ds     1

.code
.org 0
        goto    main

.org 4                          ; interrupt
        movwf   keptW
        swapf   STATUS,W
        movwf   keptS
        bcf     INTIF,TM0IF
        incf    ticks,F
        btfsc   STATUS,Z        ; the count stays at 255
        decf    ticks,F
        swapf   keptS,W
        movwf   STATUS
        swapf   keptW,F
        swapf   keptW,W
        reti

main:
        movlw   0xFF
        movwf   best
        bsf     INTIE,GIE
round:
        btfsc   PAD,KEY         ; still pressed from the last round
        goto    round
        clrf    ticks
        bsf     INTIE,TM0IE     ; ticks are counted from now on
        bsf     PBD,LAMP        ; go!
wait:
        btfss   PAD,KEY
        goto    wait
        bcf     INTIE,TM0IE
        bcf     PBD,LAMP
        movfw   best
        subwf   ticks,W
        btfsc   STATUS,C        ; not faster than the best
        goto    round
        movfw   ticks
        movwf   best
        goto    round

.end
