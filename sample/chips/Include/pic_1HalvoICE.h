// Takes the place of the outside compiler's pic.h while the IDE builds.
#pragma once
#include <pic16f883.h>
