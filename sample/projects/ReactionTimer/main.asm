; Reaction timer: the timer interrupt counts ticks until somebody presses the key on port A.
; The best time of all rounds stays in "best".

STATUS  .equ    3
C       .equ    0               ;     carry, set when a subtraction borrowed nothing
PAD     .equ    5               ; port A
KEY     .equ    0               ;     1 while pressed
PBD     .equ    6               ; port B
LAMP    .equ    7
INTIE   .equ    0x0B            ; interrupts that are enabled
INTIF   .equ    0x0C            ; interrupts that wait
TM0IF   .equ    1               ;     timer 0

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
        bcf     INTIF,TM0IF
        incf    ticks,F
        swapf   keptS,W
        movwf   STATUS
        swapf   keptW,F
        swapf   keptW,W
        reti

main:
        movlw   0xFF
        movwf   best
        movlw   0x82            ; all interrupts, timer 0
        movwf   INTIE
round:
        clrf    ticks
        bsf     PBD,LAMP        ; go!
wait:
        btfss   PAD,KEY
        goto    wait
        bcf     PBD,LAMP
        movfw   best
        subwf   ticks,W
        btfsc   STATUS,C        ; not faster than the best
        goto    round
        movfw   ticks
        movwf   best
        goto    round

.end
