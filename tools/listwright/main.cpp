#include "tools/listwright/LstConverter.h"

// Always returns 0, because a build continues even if the listings cannot be corrected.
int main(int count, char *arguments[]) {
    if (count > 1) CLstConverter().Run(arguments[1]);
    return 0;
}
