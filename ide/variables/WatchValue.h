#pragma once

#include <QString>

#include <optional>
#include <span>

class TEQUWatchVirtualTreeView;
class TVariable;

// The position of an expression in the source code.
struct TScope {
    QString Source;
    int Address = -1; // the address of the machine code at this position; -1 outside of functions
};

// What a watched name probably is. WatchValue() looks for this kind first, and then for the other kind.
enum class TWatchKind { Undecided, Symbol, CExpression };

// Returns the value that a name in a C source file has while the program is stopped at this address. If
// there is no C variable "count", returns the value of the assembler symbol "_count". Returns nothing if
// neither exists.
std::optional<QString> ValueInSource(const QString &name, const TScope &scope, int address,
                                     const TVariable &variables,
                                     std::span<const TEQUWatchVirtualTreeView> symbols);

// Returns the value of a watched name, such as "[0x1234]", while the program is stopped at this address.
// Returns nothing if there is neither a C variable nor an assembler symbol with this name.
std::optional<QString> WatchValue(const QString &name, TWatchKind kind, int address,
                                  const TVariable &variables,
                                  std::span<const TEQUWatchVirtualTreeView> symbols);
