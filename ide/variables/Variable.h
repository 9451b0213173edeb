#pragma once

#include "ide/debugger/LSTObject.h"
#include "ide/variables/CfnVarTable.h"
#include "ide/variables/FPlane.h"
#include "ide/variables/VariableType.h"

#include <QMap>

#include <cstdint>
#include <optional>
#include <span>

class TNodeTree;
class TVirtualNode;
struct TScope;

// Where something lies: a byte of a plane's image, or a word of the program memory.
struct TMemoryLocation {
    enum TSpace : uint8_t { Nowhere, F, R, Rom } Space = Nowhere;
    int Address = 0;
    bool operator==(const TMemoryLocation &) const = default;
};

// A row of the variable tree.
struct DBG_WATCH_TREEDATA {
    QString Name, File, TypeText;
    QString Value, PreviousValue; // of this stop and the one before
    QString AddressText, BankText;
    TVariableType Type;
    int Offset = 0; // from the begin of what holds it: a composite, an array, or a pointer's target
    int Size = 0;
    int LowBit = 0, BitCount = 0; // a count of 0: it fills its bytes
    int FirstPC = 0, LastPC = 0;  // of the function or block it belongs to
    bool IsGlobal = false;
    bool IsVariable = false; // stands under its file or function
    QByteArray Encoding;     // of its texts
    TMemoryLocation Location;
    TMemoryLocation Contents; // where its own members, elements or target begin
};

// The C variables of the program on the target, as a tree with their values. Whatever holds others tells them
// at each stop where they lie, so that they move with the pointers above them.
class TVariable {
public:
    explicit TVariable(TNodeTree &tree);

    // What the values are read from; the caller keeps the images alive.
    void SetPlanes(const TFPlane &fPlane, std::span<const uint8_t> fImage, std::span<const uint8_t> rImage);
    void SetDoubleSize(int bytes) { m_nDoubleSize = bytes; }
    // Not every compiler's table tells the static variables from the others.
    void SetKnowsStatic(bool knows) { m_bKnowsStatic = knows; }

    // The table of the last build, and its listing for the constants. False when there is no table.
    bool LoadFromFile(const QString &path, const TLSTObject &listing);
    void Clear();
    bool IsLoaded() const;

    void UpdateDataText(); // after each stop
    void TreeHeaderClick(int column);

    // The value of a C expression while the program stands at this address, as the watch list and the
    // editor's hint show it. Nothing when the source knows no such variable there.
    std::optional<QString> ValueIn(const TScope &scope, const QString &expression, int pc) const;
    // In the function that holds the address. What is unknown there may be a static variable of another
    // source, which is named behind the value.
    std::optional<QString> EvaluateWatchExpression(const QString &expression, int pc) const;

    // Which bytes of the F-plane are taken: those below the linker's first address, and those of variables.
    // Gives a summary, and writes a map of all banks into the file.
    QStringList ReportFPlaneUsage(int linkStart, const QString &path) const;

private:
    friend class TWatchExpression;

    void AddBlock(TVirtualNode *parent, const TCfnBlock &block, bool isGlobal);
    void AddVariable(TVirtualNode *parent, const TCfnVariable &variable, const TCfnBlock &block,
                     bool isGlobal);
    TVirtualNode *AddNamed(TVirtualNode *parent, const TCfnVariable &variable, const QString &file,
                           bool isConst);
    void AddContents(TVirtualNode *node, const TCfnVariable &variable, const QString &path);
    void AddElements(TVirtualNode *node, const TCfnVariable &variable, const QString &path);
    TVariableType TypeOf(QString &text, int size) const;

    void Update(TVirtualNode &node, bool isFirst);
    TMemoryLocation Behind(const TMemoryLocation &place, int bytes) const;
    void ShowLocation(DBG_WATCH_TREEDATA &data) const;

    using TBytes = std::array<uint8_t, 64>;
    bool Read(TMemoryLocation place, int size, TBytes &bytes) const; // false: not all of them exist
    QString ValueText(DBG_WATCH_TREEDATA &data) const;
    QString PointerText(DBG_WATCH_TREEDATA &data, const TBytes &bytes) const;
    QString TextAt(const QByteArray &encoding, TMemoryLocation place, int size, bool endsWithZero) const;
    QString HexAt(TMemoryLocation place, int size) const;

    QString SourceAt(int pc) const; // of the function there
    void FindEncoding(const QString &source);

    TNodeTree &m_Tree;
    std::vector<TCfnBlock> m_Functions;    // without their variables, which the tree has
    QMap<QString, QByteArray> m_Encodings; // of the sources that have more than ASCII characters
    TFPlane m_FPlane;
    std::span<const uint8_t> m_FImage, m_RImage;
    TLSTObject m_Listing;
    int m_nDoubleSize = 3, m_nRows = 0;
    bool m_bHexDisplay = true, m_bKnowsStatic = true;
};
