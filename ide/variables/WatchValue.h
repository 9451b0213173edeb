#pragma once

#include <QString>

#include <optional>
#include <span>

class TEQUWatchVirtualTreeView;
class TVariable;

// What a watched name is looked for as first; where one road finds nothing, the others are tried.
enum class TWatchKind { Undecided, Symbol, CExpression };

// The value of a watched name, "[0x1234]", while the program stands at this address. Nothing when neither the
// C variables nor the assembler symbols have it.
std::optional<QString> WatchValue(const QString &name, TWatchKind kind, int address,
                                  const TVariable &variables,
                                  std::span<const TEQUWatchVirtualTreeView> symbols);
