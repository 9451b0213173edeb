#pragma once

#include "ide/variables/FPlane.h"

#include <QStringList>

#include <array>
#include <functional>
#include <optional>
#include <span>
#include <vector>

class TNodeTree;

// An assembler symbol; also the record of each row.
struct STRUCT_EQU_WATCH_DATA {
    QString SymbolName, AddressText;
    int ByteAddress = 0; // in the view's RAM image
    int Extra1 = -1, Extra2 = -1;
    QString SpaceText;
    int ByteSize = 1;
    QString HexValue, PrevHexValue; // the highest address first
    QString BinText, ValueText;
};

// Watches the assembler's symbols in one plane or bank of the data memory.
class TEQUWatchVirtualTreeView {
public:
    enum { BinColumn = 3, HexColumn = 4, ValueColumn = 5 };

    void SetVirtualStringTree(TNodeTree *tree);
    void SetFPlaneBank01Range(int start0, int size0, int start1, int size1);
    void SetFPlaneBank23Range(int start2, int size2, int start3, int size3);
    void SetRamData(std::span<const uint8_t> image) { m_RamData = image; } // the caller keeps it alive

    // The symbol files that exist beside the build products of these sources.
    struct TSymbolFiles {
        QStringList Equ, Ram;
    };
    static TSymbolFiles FindSymbolFiles(const QString &projectFolder, const QStringList &sources);
    void LoadSymbols(const TSymbolFiles &files, int plane);         // 0 F-plane, 1 its second bank, 2 R-plane
    void LoadSymbolsWithBanks(const TSymbolFiles &files, int bank); // linear addresses over four banks

    void ShowSelectedSymbols(const QStringList &names); // none: all
    void SyncWatchedSymbols();                          // after the symbols were loaded anew
    void UpdateValues();                                // from the RAM image

    std::optional<int> GetSymbolAddress(const QString &name) const; // in the RAM image
    // Of the symbol with that name: one text for each row that shows it, or that of the table alone. As
    // hexadecimal digits.
    QStringList ShownValues(const QString &name) const;
    std::optional<QString> DefinedValue(const QString &name) const;

    QStringList GetDefinedNames() const;
    // In the order of the rows. Names that no symbol has now come last, so that a failed build loses none.
    QStringList GetWatchedNames() const;

    static std::optional<int> EditLimit(const STRUCT_EQU_WATCH_DATA &symbol, int column); // characters
    // The bytes to write from the symbol's address on after the user changed a cell's text. Nothing when the
    // text is no value for that column and size, or changes nothing.
    static std::optional<QByteArray> EditedBytes(const STRUCT_EQU_WATCH_DATA &symbol, int column,
                                                 const QString &text);

private:
    // Decides whether the view takes a symbol of that plane, and may give it another address.
    using TPlacement = std::function<bool(STRUCT_EQU_WATCH_DATA &symbol, const QString &plane)>;

    void LoadFiles(const TSymbolFiles &files, const TPlacement &place);
    QString HexValueOf(const STRUCT_EQU_WATCH_DATA &symbol) const; // "" outside the image
    void MoveToBank(STRUCT_EQU_WATCH_DATA &symbol) const;
    const STRUCT_EQU_WATCH_DATA *Find(const QString &name) const;

    TNodeTree *m_pTree = nullptr;
    std::span<const uint8_t> m_RamData;
    std::vector<STRUCT_EQU_WATCH_DATA> m_Symbols;
    TFPlane m_FPlane;
    QStringList m_MissingNames;
    bool m_bShowedAll = false; // before the symbols were loaded anew
};
