;----------------------------------------------------------------
; Main program
;----------------------------------------------------------------
        .org    0000h
        goto    start

        .org    0020h           ; behind the interrupt vectors
start:
        clrwdt
        goto    start
