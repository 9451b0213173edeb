#include "ide/variables/WatchValue.h"

#include "ide/variables/EQUWatchVirtualTreeView.h"
#include "ide/variables/Variable.h"

using TSymbols = std::span<const TEQUWatchVirtualTreeView>;

static std::optional<QString> ShownSymbol(const QString &name, TSymbols symbols) {
    QString text;
    for (const TEQUWatchVirtualTreeView &view : symbols)
        for (const QString &value : view.ShownValues(name))
            text += "[ 0x" + value + " ]";
    return text.isEmpty() ? std::nullopt : std::optional(text);
}

// One that the user has taken out of its view; the last view is that of the R-plane.
static std::optional<QString> DefinedSymbol(const QString &name, TSymbols symbols) {
    QString text;
    for (const TEQUWatchVirtualTreeView &view : symbols)
        if (const auto value = view.DefinedValue(name))
            text += (&view == &symbols.back() ? "[ RPlane: 0x" : "[ FPlane: 0x") + *value + " ]";
    return text.isEmpty() ? std::nullopt : std::optional(text);
}

std::optional<QString> WatchValue(const QString &name, TWatchKind kind, int address,
                                  const TVariable &variables, TSymbols symbols) {
    if (kind != TWatchKind::CExpression)
        if (const auto value = ShownSymbol(name, symbols)) return value;
    if (kind == TWatchKind::Symbol)
        if (const auto value = DefinedSymbol(name, symbols)) return value;
    if (const auto value = variables.EvaluateWatchExpression(name, address)) return value;
    if (const auto value = ShownSymbol(name, symbols)) return value;
    return DefinedSymbol(name, symbols);
}
