;----------------------------------------------------------------
; Main program. A library has its routines in place of all this.
;----------------------------------------------------------------
        .org    0000h
        goto    start

        .org    0020h           ; behind the interrupt vectors
start:
        clrwdt
        goto    start
