#include "symbridge/HiTech2Zent.h"

#include <cstdlib>
#include <iostream>

int main(int argc, char **argv) {
    CHiTech2Zent converter;
    converter.Run(argc > 1 ? argv[1] : "");
    for (const std::string &error : converter.m_Errors)
        std::cerr << error << '\n';
    return converter.m_Errors.empty() ? EXIT_SUCCESS : EXIT_FAILURE;
}
