; Running light: one of the eight lamps on port A is lit, and the light moves from lamp to lamp.

.include "Corvo01.inc"

PAUSE   .equ    3               ; loops in "delay"; few, so that single steps soon pass it

.data
lamp:   .ds     1               ; the bit of the lamp that is lit
wait:   .ds     1

.code
.org 0
main:
        movlw   1
        movwf   lamp
next:
        movfw   lamp
        movwf   PAD
        call    delay
        bcf     STATUS,CFLAG
        rlf     lamp,F
        btfsc   STATUS,CFLAG    ; past the last lamp:
        rlf     lamp,F          ; the carry becomes the first one
        goto    next

delay:
        movlw   PAUSE
        movwf   wait
again:
        decfsz  wait,F
        goto    again
        ret

.end
