;----------------------------------------------------------------
; Main program. For a library, replace all this with its routines.
;----------------------------------------------------------------
        .org    0000h
        goto    start

        .org    0020h           ; after the interrupt vectors
start:
        clrwdt
        goto    start
