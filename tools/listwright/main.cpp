#include "tools/listwright/LstConverter.h"

// The build goes on whatever happens here, so the exit code says nothing.
int main(int count, char *arguments[]) {
    if (count > 1) CLstConverter().Run(arguments[1]);
    return 0;
}
