// Traffic light with a button for pedestrians. Port B drives the lamps; the button is PA0.
// Cars have green until somebody presses it.

#include "Velmor_Corvo01.h"

#define CARS_RED    0x01
#define CARS_AMBER  0x02
#define CARS_GREEN  0x04
#define WALK_RED    0x10
#define WALK_GREEN  0x20

struct phase {
    unsigned char lamps;
    unsigned char seconds;
};

const struct phase phases[] = {
    {CARS_GREEN | WALK_RED, 10},
    {CARS_AMBER | WALK_RED, 3},
    {CARS_RED | WALK_RED, 2},
    {CARS_RED | WALK_GREEN, 8},
    {CARS_RED | WALK_RED, 4},
    {CARS_RED | CARS_AMBER | WALK_RED, 1},
};

#define PHASES (sizeof(phases) / sizeof(phases[0]))

unsigned char phase;            // the current phase
unsigned int crossings;         // how often pedestrians had green
bit requested;                  // somebody has pressed the button

void wait(unsigned char seconds)
{
    unsigned char tick;
    while (seconds--)
        for (tick = 0; tick < 50; tick++)
            if (PA0)
                requested = 1;
}

void show(unsigned char number)
{
    phase = number;
    PBD = phases[number].lamps;
    wait(phases[number].seconds);
}

void main(void)
{
    unsigned char next;
    PBE = 0x3F;                 // the lamps are outputs
    for (;;) {
        show(0);
        if (!requested)
            continue;
        for (next = 1; next < PHASES; next++)
            show(next);
        requested = 0;
        crossings++;
    }
}
