// The data of the weather station.
#pragma once

typedef unsigned char byte;

struct date {
    byte day : 5;
    byte month : 4;
};

union temperature {             // in tenths of a degree
    int tenths;
    byte bytes[2];
};

struct reading {
    struct date date;
    union temperature temperature;
    byte humidity;
    struct reading *before;     // the previous day; 0 for the first day
};

extern struct reading readings[3];

void record(byte index, byte day, int tenths);
int average(const int *values, byte count);
