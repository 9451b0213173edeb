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

// A location in the chip's memory: a byte in the image of a plane, or a word of the program memory (Rom). A
// negative address means that the location is unknown.
struct TMemoryLocation {
    enum TSpace : uint8_t { Nowhere, F, R, Rom } Space = Nowhere;
    int Address = 0;
    bool operator==(const TMemoryLocation &) const = default;
};

// A row of the variable tree.
struct DBG_WATCH_TREEDATA {
    QString Name, File, TypeText;
    QString Value, PreviousValue; // the values at the current stop and at the previous one
    QString AddressText, BankText;
    TVariableType Type;
    int Offset = 0; // the distance from the Contents of the parent row
    int Size = 0;
    int LowBit = 0, BitCount = 0; // the position of a bit field; BitCount is 0 for whole bytes
    int FirstPC = 0, LastPC = 0;  // the addresses of the function or block that contains the variable
    bool IsGlobal = false;
    bool IsVariable = false; // false for titles, members, elements and pointer targets
    QByteArray Encoding;     // the character encoding of text in the variable
    TMemoryLocation Location;
    TMemoryLocation Contents; // the location of the first member or element, or of the pointer's target
};

// Shows the C variables of the program on the target and their values in a tree. The rows below a variable
// are its members, its elements or the target of a pointer. The locations of these rows are updated at each
// stop, because the pointers above them may have changed.
class TVariable {
public:
    explicit TVariable(TNodeTree &tree);

    // Sets the images of both planes, from which the values are read. The images must outlive this object.
    void SetPlanes(const TFPlane &fPlane, std::span<const uint8_t> fImage, std::span<const uint8_t> rImage);
    void SetDoubleSize(int bytes) { m_nDoubleSize = bytes; }
    // Call this before LoadFromFile(), with true if the external compiler has created the table. Such a table
    // does not show which variables are static. For each function, it contains the address after the
    // function instead of the function's last address.
    void SetIsPiccTable(bool isPicc) { m_bIsPiccTable = isPicc; }

    // Loads the variables from the table of the last build. The values of constants are read from the
    // listing. Returns false if the table cannot be read.
    bool LoadFromFile(const QString &path, const TLSTObject &listing);
    void Clear();
    bool IsLoaded() const;

    void UpdateDataText(); // updates the values; call this after each stop
    void TreeHeaderClick(int column);

    // Returns the value of a C expression as the watch list and the editor's hint show it, such as
    // "[0x1234]". "scope" is the position of the expression in the source code, and "pc" is the address where
    // the program is stopped. The value is "[process not accessible]" if the variable belongs to a function
    // that is not running. Returns nothing if there is no such variable in this scope.
    std::optional<QString> ValueIn(const TScope &scope, const QString &expression, int pc) const;
    // Like ValueIn() for the function where the program is stopped, but also finds the static variables of
    // other source files. The value of such a variable is followed by its file: "[0x1234] (other.c)".
    std::optional<QString> EvaluateWatchExpression(const QString &expression, int pc) const;

    // Returns a summary of how many bytes of the F-plane are in use, and writes a map of all banks to the
    // file. linkStart is the first address that the linker can use. The bytes below it are treated as used.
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
    TMemoryLocation Advance(const TMemoryLocation &location, int bytes) const;
    void ShowLocation(DBG_WATCH_TREEDATA &data) const;

    using TBytes = std::array<uint8_t, 64>;
    bool Read(TMemoryLocation location, int size, TBytes &bytes) const; // false if not all bytes exist
    QString ValueText(DBG_WATCH_TREEDATA &data) const;
    QString PointerText(DBG_WATCH_TREEDATA &data, const TBytes &bytes) const;
    QString TextAt(const QByteArray &encoding, TMemoryLocation location, int size, bool endsWithZero) const;
    QString HexAt(TMemoryLocation location, int size) const;

    QString SourceAt(int pc) const; // the file of the function that contains this address
    void FindEncoding(const QString &source);

    TNodeTree &m_Tree;
    std::vector<TCfnBlock> m_Functions;    // the functions without their variables, which are in the tree
    QMap<QString, QByteArray> m_Encodings; // the encodings of source files with non-ASCII characters
    TFPlane m_FPlane;
    std::span<const uint8_t> m_FImage, m_RImage;
    TLSTObject m_Listing;
    int m_nDoubleSize = 3, m_nRows = 0;
    bool m_bHexDisplay = true, m_bIsPiccTable = false;
};
