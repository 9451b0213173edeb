// Desk clock: hours and minutes on the LCD. Its panel is clock.lcd.

#include "Velmor_Corvo01.h"

#define LCD_ON      0x87        // all four common lines
#define EXTRA       0x80        // the segment beside the bars of a digit: the colon, the bell

// The bars of each digit: bit 0 is the top one, then clockwise, bit 6 the middle one.
const unsigned char bars[] = {0x3F, 0x06, 0x5B, 0x4F, 0x66, 0x6D, 0x7D, 0x07, 0x7F, 0x6F};

unsigned char hours;
unsigned char minutes;
unsigned char alarm;            // the hour in which the bell shows

void show(void)
{
    LCDRAM0 = bars[hours / 10];
    LCDRAM1 = bars[hours % 10] | EXTRA;
    LCDRAM2 = bars[minutes / 10];
    LCDRAM3 = bars[minutes % 10] | (hours == alarm ? EXTRA : 0);
}

void tick(void)
{
    if (++minutes < 60)
        return;
    minutes = 0;
    if (++hours == 24)
        hours = 0;
}

void main(void)
{
    hours = 6;
    minutes = 57;
    alarm = 7;
    LCDCTL = LCD_ON;
    for (;;) {
        show();
        tick();
    }
}
