#include "ide/variables/WatchValue.h"

#include "ide/variables/EQUWatchVirtualTreeView.h"
#include "ide/variables/Variable.h"

#include <algorithm>

using TSymbols = std::span<const TEQUWatchVirtualTreeView>;

// Namesakes stand side by side, also those that no view shows: the name alone does not tell which is meant.
static std::optional<QString> ShownSymbol(const QString &name, TSymbols symbols) {
    if (std::ranges::none_of(symbols, [&](const auto &view) { return view.IsShown(name); })) return {};
    QString text;
    for (const TEQUWatchVirtualTreeView &view : symbols)
        for (const QString &value : view.ValuesOf(name))
            text += "[ 0x" + value + " ]";
    return text;
}

// One that the user has taken out of its view; the last view is that of the R-plane.
static std::optional<QString> DefinedSymbol(const QString &name, TSymbols symbols) {
    QString text;
    for (const TEQUWatchVirtualTreeView &view : symbols)
        for (const QString &value : view.ValuesOf(name))
            text += (&view == &symbols.back() ? "[ RPlane: 0x" : "[ FPlane: 0x") + value + " ]";
    return text.isEmpty() ? std::nullopt : std::optional(text);
}

std::optional<QString> ValueInSource(const QString &name, const TScope &scope, int address,
                                     const TVariable &variables, TSymbols symbols) {
    if (const auto value = variables.ValueIn(scope, name, address)) return value;
    const QString symbol = '_' + name; // as assembler spells it
    if (const auto value = ShownSymbol(symbol, symbols)) return value;
    return DefinedSymbol(symbol, symbols);
}

std::optional<QString> WatchValue(const QString &name, TWatchKind kind, int address,
                                  const TVariable &variables, TSymbols symbols) {
    if (!variables.IsLoaded()) kind = TWatchKind::Symbol; // its own name comes before "_name"
    if (kind != TWatchKind::CExpression)
        if (const auto value = ShownSymbol(name, symbols)) return value;
    if (kind == TWatchKind::Symbol)
        if (const auto value = DefinedSymbol(name, symbols)) return value;
    if (const auto value = ValueInSource(name, {{}, address}, address, variables, symbols)) return value;
    if (const auto value = variables.EvaluateWatchExpression(name, address)) return value;
    if (const auto value = ShownSymbol(name, symbols)) return value;
    return DefinedSymbol(name, symbols);
}
