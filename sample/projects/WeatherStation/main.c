// Weather station: three days with their temperatures, humidity and rain. When "done"
// is 1, every variable has the value in the comment next to it.

#include "Velmor_Corvo01.h"
#include "station.h"

const char title[] = "Weather";
const int measured[3] = {-25, 183, 241};
const byte fallen[2][3] = {{0, 12, 3}, {1, 0, 7}};

byte rain[2][3];                // mornings, then evenings: the same values as in "fallen"
struct reading *warmest;        // points to the third day
int mean;                       // 133
long total;                     // all rain: 23
bit frost;                      // 1
bit done;

void addRain(void)
{
    byte half, day;
    for (half = 0; half < 2; half++)
        for (day = 0; day < 3; day++) {
            rain[half][day] = fallen[half][day];
            total += rain[half][day];
        }
}

void main(void)
{
    byte day;
    struct reading *reading;
    for (day = 0; day < 3; day++)
        record(day, 30 + day, measured[day]);

    warmest = readings;
    for (reading = &readings[2]; reading; reading = reading->before) {
        if (reading->temperature.tenths > warmest->temperature.tenths)
            warmest = reading;
        if (reading->temperature.tenths < 0)
            frost = 1;
    }
    mean = average(measured, 3);
    addRain();
    done = 1;
    while (done)
        ;
}
