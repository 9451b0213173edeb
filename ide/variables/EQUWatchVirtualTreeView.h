#pragma once

#include "ide/variables/FPlane.h"

#include <QHash>
#include <QStringList>

#include <functional>
#include <optional>
#include <span>
#include <vector>

class TNodeTree;

// An assembler symbol, and the row that shows it.
struct STRUCT_EQU_WATCH_DATA {
    QString SymbolName, AddressText;
    QString Source;          // the file that defines the symbol; "" if only its name is known
    bool IsReserved = false; // true: the file reserves RAM for it; false: it is only a name for an address
    bool IsNew = false;      // true if the symbol did not exist before the last build
    QString Plane;           // "FP0", "FP1" or "RP"
    int ByteAddress = 0;     // index in the view's RAM image
    int Extra1 = -1, Extra2 = -1; // further numbers from the table, which are not used
    QString SpaceText;            // ByteSize as text
    int ByteSize = 1;
    QString HexValue, PrevHexValue; // hexadecimal digits, starting with the byte at the highest address
    QString BinText, ValueText;
};

// Shows the assembler symbols of one plane or bank of the data memory with their values. The user chooses
// which symbols are shown. These are the "watched" symbols.
class TEQUWatchVirtualTreeView {
public:
    enum { BinColumn = 3, HexColumn = 4, ValueColumn = 5 };

    void SetVirtualStringTree(TNodeTree *tree);
    void SetFPlaneBank01Range(int start0, int size0, int start1, int size1);
    void SetFPlaneBank23Range(int start2, int size2, int start3, int size3);
    // Sets the image from which the values are read. The image must outlive this view.
    void SetRamData(std::span<const uint8_t> image) { m_RamData = image; }

    using TSymbols = std::vector<STRUCT_EQU_WATCH_DATA>;

    // Returns the symbols that these files define in all planes. They are read from the tables that the
    // assembler writes during a build.
    static TSymbols ReadSymbols(const QString &projectFolder, const QStringList &sources,
                                const QStringList &includes);
    // Loads the symbols of one plane: 0 for the first bank of the F-plane, 1 for its second bank, 2 for
    // the R-plane.
    void LoadSymbols(const TSymbols &symbols, int plane);
    // Loads the symbols of one bank of a chip with four banks. All F-plane symbols of such a chip are in the
    // plane "FP0", and their addresses continue from bank to bank.
    void LoadSymbolsWithBanks(const TSymbols &symbols, int bank);

    // Shows the symbols with these names or titles (see WatchedTitles()). Shows all symbols if the list is
    // empty or contains the names of all symbols. If several symbols have the same name, the first entry with
    // this name selects the first symbol, and the second entry selects the second symbol.
    void ShowSelectedSymbols(const QStringList &names);
    void SyncWatchedSymbols(); // shows the watched symbols again; call this after loading new symbols
    void UpdateValues();       // reads the values from the RAM image

    std::optional<int> GetSymbolAddress(const QString &name) const; // returns an index in the RAM image
    bool IsShown(const QString &name) const;
    // Returns the values of all symbols with this name as hexadecimal digits, even if they are not shown.
    QStringList ValuesOf(const QString &name) const;

    // Returns the names of the watched symbols in the order of the rows. Watched names that currently have no
    // symbol come last, so that they are not lost if a build fails.
    QStringList GetWatchedNames() const;
    bool ShowsAll() const;
    // These functions return the titles of the watched symbols, or of all symbols. A title is the
    // symbol's name. If several symbols have the same name, the title also contains the source file and
    // the address: "count (main.asm, 0011h)".
    QStringList WatchedTitles() const { return TitlesOf(Watched()); }
    QStringList DefinedTitles() const { return TitlesOf(m_Symbols); }

    // Returns the maximum number of characters that the user can enter in this column, or nothing if there is
    // no limit.
    static std::optional<int> EditLimit(const STRUCT_EQU_WATCH_DATA &symbol, int column);
    // Returns the bytes to write at the symbol's address after the user has changed the text of a cell.
    // Returns nothing if the text is not a valid value for this cell, or if the value has not changed.
    static std::optional<QByteArray> EditedBytes(const STRUCT_EQU_WATCH_DATA &symbol, int column,
                                                 const QString &text);

private:
    // Returns true if the symbol belongs to this view. May also change the symbol's address.
    using TFilter = std::function<bool(STRUCT_EQU_WATCH_DATA &symbol)>;

    void Load(const TSymbols &symbols, const TFilter &accept);
    bool Contains(const STRUCT_EQU_WATCH_DATA &symbol) const;
    QString HexValueOf(const STRUCT_EQU_WATCH_DATA &symbol) const; // returns "" outside of the image
    void MoveToBank(STRUCT_EQU_WATCH_DATA &symbol) const;

    TSymbols Watched() const;
    bool AreAll(QStringList names) const;
    void Show(const TSymbols &wanted);
    // Returns an index in m_Symbols, or -1 if there is no such symbol. Ignores the symbols in isTaken.
    int Find(const STRUCT_EQU_WATCH_DATA &wanted, const std::vector<bool> &isTaken) const;
    QString TitleOf(const STRUCT_EQU_WATCH_DATA &symbol) const;
    QStringList TitlesOf(const TSymbols &symbols) const;

    TNodeTree *m_pTree = nullptr;
    std::span<const uint8_t> m_RamData;
    TSymbols m_Symbols;
    QHash<QString, QList<int>> m_Indices; // the indices in m_Symbols for each name
    TSymbols m_Missing;                   // watched symbols that are not in m_Symbols
    TFPlane m_FPlane;
    bool m_bShowedAll = false; // true if all symbols were watched before the last Load()
};
