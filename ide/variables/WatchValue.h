#pragma once

#include <QString>

#include <optional>
#include <span>

class TEQUWatchVirtualTreeView;
class TVariable;

// Where in a source an expression stands.
struct TScope {
    QString Source;
    int Address = -1; // of the code there; -1 outside of functions
};

// What a watched name is looked for as first; where one road finds nothing, the others are tried.
enum class TWatchKind { Undecided, Symbol, CExpression };

// What a C source means by a name: one of its variables, or one that assembler defines for it.
std::optional<QString> ValueInSource(const QString &name, const TScope &scope, int address,
                                     const TVariable &variables,
                                     std::span<const TEQUWatchVirtualTreeView> symbols);

// The value of a watched name, "[0x1234]", while the program stands at this address. Nothing when neither the
// C variables nor the assembler symbols have it.
std::optional<QString> WatchValue(const QString &name, TWatchKind kind, int address,
                                  const TVariable &variables,
                                  std::span<const TEQUWatchVirtualTreeView> symbols);
