; The segments that show a digit: bit 0 is the top one, then clockwise, bit 6 the middle one.

.include "Corvo01.inc"

; Replaces a digit from 0 to 9 in W with its segments.
segments:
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
