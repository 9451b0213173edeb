// The readings of three days, which begin on 30 March.

#include "station.h"

struct reading readings[3];

void record(byte index, byte day, int tenths)
{
    struct reading *reading = &readings[index];
    reading->date.month = day > 31 ? 4 : 3;
    reading->date.day = day > 31 ? day - 31 : day;
    reading->temperature.tenths = tenths;
    reading->humidity = 80 - tenths / 10;
    reading->before = index ? reading - 1 : 0;
}

int average(const int *values, byte count)
{
    int sum = 0;
    byte i;
    for (i = 0; i < count; i++)
        sum += values[i];
    return sum / count;
}
