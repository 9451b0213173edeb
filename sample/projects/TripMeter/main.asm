; Trip meter: counts kilometres on the LCD, from 0000 to 9999. Its panel is meter.lcd.

.include "Corvo01.inc"

.data
digits: .ds     4               ; thousands first

.code
.org 0
main:
        clrf    digits
        clrf    digits+1
        clrf    digits+2
        clrf    digits+3
        movlw   0x87            ; the LCD is on, with all four common lines
        movwf   LCDCTL
show:
        movfw   digits
        call    bars
        movwr   LCDRAM0
        movfw   digits+1
        call    bars
        movwr   LCDRAM1
        movfw   digits+2
        call    bars
        movwr   LCDRAM2
        movfw   digits+3
        call    bars
        iorlw   0x80            ; "km"
        movwr   LCDRAM3
        call    count
        goto    show

; Adds 1. A digit that reaches 10 becomes 0, and the digit before it is incremented.
count:
        incf    digits+3,F
        movfw   digits+3
        xorlw   10
        btfss   STATUS,ZFLAG
        ret
        clrf    digits+3
        incf    digits+2,F
        movfw   digits+2
        xorlw   10
        btfss   STATUS,ZFLAG
        ret
        clrf    digits+2
        incf    digits+1,F
        movfw   digits+1
        xorlw   10
        btfss   STATUS,ZFLAG
        ret
        clrf    digits+1
        incf    digits,F
        movfw   digits
        xorlw   10
        btfsc   STATUS,ZFLAG
        clrf    digits
        ret

; Replaces a digit in W with its bars: bit 0 is the top one, then clockwise, bit 6 the middle one
bars:
        addwf   PCL,F
        retlw   0x3F
        retlw   0x06
        retlw   0x5B
        retlw   0x4F
        retlw   0x66
        retlw   0x6D
        retlw   0x7D
        retlw   0x07
        retlw   0x7F
        retlw   0x6F

.end
