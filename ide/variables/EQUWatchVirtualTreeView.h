#pragma once

#include "ide/variables/FPlane.h"

#include <QHash>
#include <QStringList>

#include <functional>
#include <optional>
#include <span>
#include <vector>

class TNodeTree;

// An assembler symbol; also the record of each row.
struct STRUCT_EQU_WATCH_DATA {
    QString SymbolName, AddressText;
    QString Source;          // defines it; "" when a project's list has only named it so far
    bool IsReserved = false; // there, in the RAM; else it names an address
    bool IsNew = false;      // since the last build
    QString Plane;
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

    using TSymbols = std::vector<STRUCT_EQU_WATCH_DATA>;

    // From the tables beside the build products of these files, for the views of all planes.
    static TSymbols ReadSymbols(const QString &projectFolder, const QStringList &sources,
                                const QStringList &includes);
    void LoadSymbols(const TSymbols &symbols, int plane);         // 0 F-plane, 1 its second bank, 2 R-plane
    void LoadSymbolsWithBanks(const TSymbols &symbols, int bank); // linear addresses over four banks

    // By name or title; none, or every name: all. Else, of equal names, the first ones.
    void ShowSelectedSymbols(const QStringList &names);
    void SyncWatchedSymbols(); // after the symbols were loaded anew
    void UpdateValues();       // from the RAM image

    std::optional<int> GetSymbolAddress(const QString &name) const; // in the RAM image
    bool IsShown(const QString &name) const;
    QStringList ValuesOf(const QString &name) const; // of all symbols with that name, as hexadecimal digits

    // In the order of the rows. Names that no symbol has now come last, so that a failed build loses none.
    QStringList GetWatchedNames() const;
    bool ShowsAll() const;
    // The same for the user to choose: equal names tell their source and address.
    QStringList WatchedTitles() const { return TitlesOf(Watched()); }
    QStringList DefinedTitles() const { return TitlesOf(m_Symbols); }

    static std::optional<int> EditLimit(const STRUCT_EQU_WATCH_DATA &symbol, int column); // characters
    // The bytes to write from the symbol's address on after the user changed a cell's text. Nothing when the
    // text is no value for that column and size, or changes nothing.
    static std::optional<QByteArray> EditedBytes(const STRUCT_EQU_WATCH_DATA &symbol, int column,
                                                 const QString &text);

private:
    // Decides whether the view takes a symbol, and may give it another address.
    using TPlacement = std::function<bool(STRUCT_EQU_WATCH_DATA &symbol)>;

    void Load(const TSymbols &symbols, const TPlacement &place);
    bool IsKnown(const STRUCT_EQU_WATCH_DATA &symbol) const;
    QString HexValueOf(const STRUCT_EQU_WATCH_DATA &symbol) const; // "" outside the image
    void MoveToBank(STRUCT_EQU_WATCH_DATA &symbol) const;

    TSymbols Watched() const;
    bool AreAll(QStringList names) const;
    void Show(const TSymbols &wanted);
    int Find(const STRUCT_EQU_WATCH_DATA &wanted, const std::vector<bool> &isTaken) const; // -1: nowhere
    QString TitleOf(const STRUCT_EQU_WATCH_DATA &symbol) const;
    QStringList TitlesOf(const TSymbols &symbols) const;

    TNodeTree *m_pTree = nullptr;
    std::span<const uint8_t> m_RamData;
    TSymbols m_Symbols;
    QHash<QString, QList<int>> m_Places; // in the table, of each name
    TSymbols m_Missing;                  // watched, but not in the table now
    TFPlane m_FPlane;
    bool m_bShowedAll = false; // before the symbols were loaded anew
};
