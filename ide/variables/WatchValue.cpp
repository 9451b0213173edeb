#include "ide/variables/WatchValue.h"

#include "ide/variables/EQUWatchVirtualTreeView.h"
#include "ide/variables/Variable.h"

#include <algorithm>

using TSymbols = std::span<const TEQUWatchVirtualTreeView>;

// Returns the value of a symbol if it is shown in a view. If several symbols have this name, returns all
// their values, because any of them may be meant: "[ 0x12 ][ 0x34 ]".
static std::optional<QString> ShownSymbol(const QString &name, TSymbols symbols) {
    if (std::ranges::none_of(symbols, [&](const auto &view) { return view.IsShown(name); })) return {};
    QString text;
    for (const TEQUWatchVirtualTreeView &view : symbols)
        for (const QString &value : view.ValuesOf(name))
            text += "[ 0x" + value + " ]";
    return text;
}

// Returns the value of a symbol even if it is not shown in a view, together with its plane, such as
// "[ FPlane: 0x12 ]". The last view contains the symbols of the R-plane.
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
    const QString symbol = '_' + name; // the name of a C variable in assembler code
    if (const auto value = ShownSymbol(symbol, symbols)) return value;
    return DefinedSymbol(symbol, symbols);
}

std::optional<QString> WatchValue(const QString &name, TWatchKind kind, int address,
                                  const TVariable &variables, TSymbols symbols) {
    if (!variables.IsLoaded()) kind = TWatchKind::Symbol; // so that "name" is tried before "_name"
    if (kind != TWatchKind::CExpression)
        if (const auto value = ShownSymbol(name, symbols)) return value;
    if (kind == TWatchKind::Symbol)
        if (const auto value = DefinedSymbol(name, symbols)) return value;
    if (const auto value = ValueInSource(name, {{}, address}, address, variables, symbols)) return value;
    if (const auto value = variables.EvaluateWatchExpression(name, address)) return value;
    if (const auto value = ShownSymbol(name, symbols)) return value;
    return DefinedSymbol(name, symbols);
}
