// Replaces the external compiler's pic.h during a build.
#pragma once
#include <pic16f883.h>
