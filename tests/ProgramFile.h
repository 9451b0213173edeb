#pragma once

#include <QByteArray>
#include <QtEndian>

// Returns a Windows program file that contains nothing but its version, 2.3.5.7.
inline QByteArray ProgramFile() {
    QByteArray file(0x400, 0);
    auto put = [&](int offset, std::initializer_list<quint32> words) {
        for (quint32 word : words) {
            qToLittleEndian(word, file.data() + offset);
            offset += 4;
        }
    };
    file.replace(0, 2, "MZ");
    put(0x3C, {0x40, 0x4550, 0x0001'014C});              // the header is at offset 0x40 and has one section
    put(0x54, {0xE0, 0x10B});                            // size and type of the optional header
    put(0x58 + 96 + 16, {0x3000, 0x100});                // address and size of the resources
    put(0x58 + 0xE0 + 8, {0x200, 0x3000, 0x200, 0x200}); // the section is at offset 0x200 of the file
    put(0x200 + 12, {0x0002'0000, 3, 0x8000'0180, 16, 0x8000'0030});
    put(0x230 + 12, {0x0001'0000, 1, 0x8000'0050});
    put(0x250 + 12, {0x0001'0000, 1033, 0x70});
    put(0x270, {0x3080, 92});
    put(0x280 + 40, {0xFEEF04BD, 0x10000, 0x0002'0003, 0x0005'0007});
    return file;
}
