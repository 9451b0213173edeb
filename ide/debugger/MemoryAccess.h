#pragma once

#include "ide/debugger/RamImages.h"
#include "ide/debugger/Target.h"

#include <span>

enum class TMemoryPlane { F1, F2, F3, F4, R, EEPROM };

// How the user's edits reach the target's data memory.
class TMemoryAccess {
public:
    virtual ~TMemoryAccess() = default;
    virtual bool IsStopped() const = 0; // a running target is not written to
    // Addresses count from the plane's begin. Brings all views up to date afterwards.
    virtual void WriteMemory(TMemoryPlane plane, int address, const QByteArray &bytes) = 0;
};

void WritePlane(TTarget &target, TMemoryPlane plane, int address, const QByteArray &bytes);

// The part of the images that holds a plane.
std::span<const uint8_t> PlaneImage(const TRamImages &images, TMemoryPlane plane);
