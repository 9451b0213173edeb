#include "tools/common/Paths.h"
#include "tools/common/Text.h"
#include "tools/generate/ExitCodes.h"
#include "tools/generate/ImageBuild.h"

#include <ctime>
#include <iostream>
#include <new>
#include <vector>

static std::string LocalTime() {
    const std::time_t now = std::time(nullptr);
    char text[15];
    std::strftime(text, sizeof text, "%Y%m%d%H%M%S", std::localtime(&now));
    return text;
}

// The program otpmaker is built from the same source file, but with BLANK_CODE = true.
int main(int count, char *arguments[]) try {
    TImageOptions options;
    const int error = ReadOptions(std::vector<std::string>(arguments + 1, arguments + count), options);
    if (error != 0) return error;
    if (!BLANK_CODE && SameText(ExtensionOf(options.InputPath), ".bin"))
        return BuildImagesFromBin(options, LocalTime(), std::cerr);
    return BuildImages(options, BLANK_CODE, LocalTime(), std::cerr);
} catch (const std::bad_alloc &) {
    return NO_MEMORY;
}
