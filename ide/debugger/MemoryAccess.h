#pragma once

#include "ide/debugger/RamImages.h"
#include "ide/debugger/Target.h"

#include <span>

enum class TMemoryPlane { F1, F2, F3, F4, R, EEPROM }; // F1 to F4 are the banks of the F-plane

// Writes values that the user has edited in a view into the target's data memory.
class TMemoryAccess {
public:
    virtual ~TMemoryAccess() = default;
    virtual bool IsStopped() const = 0; // values can only be edited while the target is stopped
    // Writes the bytes and then updates all views. "address" is relative to the beginning of the plane.
    virtual void WriteMemory(TMemoryPlane plane, int address, const QByteArray &bytes) = 0;
    virtual void UpdateViews() = 0; // reads the target's registers and memory, and shows them in all views
};

// Writes the bytes into the target. "address" is relative to the beginning of the plane.
void WritePlane(TTarget &target, TMemoryPlane plane, int address, const QByteArray &bytes);

// Returns the bytes of a plane. For a bank of the F-plane, the result also contains the banks after it.
std::span<const uint8_t> PlaneImage(const TRamImages &images, TMemoryPlane plane);
