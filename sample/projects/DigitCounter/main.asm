; Counter: port B drives a seven-segment digit that counts from 0 to 9 and starts again.
; The segments of each digit come from a table in segments.asm.

.include "Corvo01.inc"

.data
digit:  .ds     1
total:  .ds     2               ; all steps so far, low byte first

.code
.org 0
main:
        clrf    digit
        clrf    total
        clrf    total+1
show:
        movfw   digit
        call    segments
        movwf   PBD
        call    count
        goto    show

; digit = digit + 1, or 0 after 9
count:
        incfsz  total,F
        goto    low
        incf    total+1,F
low:
        incf    digit,F
        movlw   10
        subwf   digit,W
        btfsc   STATUS,CFLAG    ; the digit has reached 10
        clrf    digit
        ret

.end
