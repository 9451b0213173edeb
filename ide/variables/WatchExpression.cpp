// Part of TVariable: the values of C expressions.
#include "ide/variables/Variable.h"
#include "ide/variables/WatchValue.h"
#include "platform/NodeTree.h"
#include "platform/Paths.h"

#include <QRegularExpression>

#include <algorithm>
#include <functional>

using TData = DBG_WATCH_TREEDATA;

// Evaluates a C expression that consists of names, ".", "->", "[1][2]", "*" and parentheses.
//
// The class finds the expression's variable in the tree, and continues from there to its members and
// elements.
class TWatchExpression {
public:
    // If several variables have the same name, the one with the smallest distance is used. The distance of a
    // local variable is the size of its block, so the innermost block has precedence. All other variables
    // have one of these values:
    // - OwnSource, OtherSource: a global variable of the same source file or of another one
    // - StaticElsewhere: a static variable of another source file, which only that file can use
    // - OtherFunction: a local variable of another function or block
    enum TDistance { OwnSource = 0x10000, OtherSource, StaticElsewhere, OtherFunction };

    TWatchExpression(const TVariable &variables, const QString &text, const TScope &scope, int pc,
                     TDistance farthest)
        : m_Variables(variables), m_Scope(scope), m_Source(variables.SourceAt(scope.Address)), m_nPC(pc),
          m_Farthest(farthest) {
        static const QRegularExpression tokens(R"(->|[\w$@?]+|\S)");
        for (auto match = tokens.globalMatch(text); match.hasNext();)
            m_Tokens << match.next().captured();
    }

    std::optional<QString> Value() {
        // Each "*" or "(" needs a recursive call, and too many of them would exhaust the stack.
        constexpr int most = 1000;
        if (m_Tokens.size() > most) return {};
        EvaluatePrefix();
        if (!m_Tokens.isEmpty() || !m_IsKnown) return {};
        if (!m_pNode) return "[process not accessible]";
        const auto &data = m_pNode->Data<TData>();
        if (m_IsTarget) return TargetText(data) + m_Origin;
        return (IsWholeNumber(data) ? "[0x" : "[") + data.Value + "]" + m_Origin;
    }

private:
    // If the next token is "token", removes it and returns true.
    bool Take(const char *token) {
        if (m_Tokens.isEmpty() || m_Tokens.first() != QLatin1String(token)) return false;
        m_Tokens.removeFirst();
        return true;
    }

    void EvaluatePrefix() {
        if (!Take("*")) return EvaluatePostfix();
        EvaluatePrefix();
        if (m_IsTarget && m_pNode) // for "**p": continue at the row of "*p"
            GoTo(m_pNode->Data<TData>().Type.IsPointer() ? FirstChild() : nullptr);
        m_IsTarget = true;
    }

    void EvaluatePostfix() {
        if (Take("(")) {
            EvaluatePrefix();
            if (!Take(")")) m_IsKnown = false;
        } else if (!m_Tokens.isEmpty()) {
            FindName(m_Tokens.takeFirst());
        }
        while (m_IsKnown && !m_Tokens.isEmpty()) {
            const bool isPointer = m_IsTarget;
            if (Take("."))
                GoToMember(isPointer);
            else if (!isPointer && Take("->"))
                GoToMember(true);
            else if (!isPointer && m_Tokens.first() == "[")
                GoToElement();
            else
                return;
            m_IsTarget = false;
        }
    }

    void FindName(const QString &name) {
        int nearest = std::min(m_Farthest, StaticElsewhere);
        bool isUnclear = false; // true if several other files have a variable with this name
        for (TVirtualNode *node = m_Variables.m_Tree.First(); node; node = node->Next()) {
            const auto &data = node->Data<TData>();
            if (!data.IsVariable || data.Name != name) continue;
            const int distance = DistanceOf(data);
            m_IsKnown |= distance <= m_Farthest;
            if (distance > nearest) continue;
            const bool isRival =
                m_pNode && distance >= OtherSource && m_pNode->Data<TData>().Location != data.Location;
            isUnclear = distance == nearest && (isUnclear || isRival);
            nearest = distance;
            m_pNode = node;
        }
        if (!m_pNode) return;
        const auto &data = m_pNode->Data<TData>();
        // Add the file, because the program may mean another variable that is not in the table, such as a
        // variable of a library.
        if (nearest == StaticElsewhere || (nearest == OtherSource && m_Variables.m_bIsPiccTable))
            m_Origin = " (" + FileNameOf(data.File) + ")";
        if (isUnclear || !IsAlive(data)) m_pNode = nullptr;
    }

    static bool IsInScope(const TData &local, int address) {
        return local.FirstPC <= address && address <= local.LastPC;
    }

    // Returns false for the local variables of functions that are not running, because other variables use
    // the same memory.
    bool IsAlive(const TData &data) const { return data.IsGlobal || IsInScope(data, m_nPC); }

    int DistanceOf(const TData &data) const {
        if (!data.IsGlobal)
            return IsInScope(data, m_Scope.Address) ? data.LastPC - data.FirstPC : OtherFunction;
        if (data.File == m_Source || SameFile(data.File, m_Scope.Source)) return OwnSource;
        // Every file that includes a header can use the static variables of the header.
        const bool isInHeader = ExtensionOf(data.File).toLower() == ".h";
        return data.TypeText.startsWith("static ") && !isInHeader ? StaticElsewhere : OtherSource;
    }

    void GoTo(TVirtualNode *node) {
        if (!m_pNode) return; // the variable is not accessible, so its members are not accessible either
        m_pNode = node;
        m_IsKnown = node;
    }

    TVirtualNode *FirstChild() const {
        return m_pNode && m_pNode->ChildCount() ? m_pNode->Child(0) : nullptr;
    }

    static TVirtualNode *Child(const TVirtualNode *node, const QString &name) {
        for (int i = 0; node && i < node->ChildCount(); ++i)
            if (node->Child(i)->Data<TData>().Name == name) return node->Child(i);
        return nullptr;
    }

    void GoToMember(bool ofTarget) {
        const QString name = m_Tokens.isEmpty() ? QString() : m_Tokens.takeFirst();
        if (!m_pNode) return;
        const auto &data = m_pNode->Data<TData>();
        const bool fits =
            data.Type.IsComposite() && !data.Type.IsArray() && data.Type.IsPointer() == ofTarget;
        if (!fits)
            GoTo(nullptr);
        else if (ofTarget && !FirstChild())
            GoTo(MemberOfTarget(name));
        else
            GoTo(Child(m_pNode, name));
    }

    static bool HaveSameMembers(const TVirtualNode &one, const TVirtualNode &other) {
        bool areEqual = one.ChildCount() == other.ChildCount();
        for (int i = 0; areEqual && i < one.ChildCount(); ++i) {
            const auto &a = one.Child(i)->Data<TData>(), &b = other.Child(i)->Data<TData>();
            areEqual = a.Name == b.Name && a.Offset == b.Offset && a.Size == b.Size;
        }
        return areEqual;
    }

    // Returns true if the current node is part of a structure that has the same members as "structure".
    bool IsLikeOuterStructure(const TVirtualNode &structure) const {
        for (const TVirtualNode *node = m_pNode; !node->Data<TData>().IsVariable;) {
            node = node->Parent();
            if (HaveSameMembers(structure, *node)) return true;
        }
        return false;
    }

    // Finds a member of the structure that the current node points to. This function is used for pointers
    // without members in the tree: the table does not repeat a structure inside itself, so the "next" pointer
    // of a linked list has no members. Therefore the function looks for a variable that is stored at the
    // address to which the pointer points.
    //
    // A structure and its first member can start at the same address. In this case, the function prefers a
    // structure that has the same members as a structure that contains the pointer. Returns null if the
    // result is still ambiguous.
    TVirtualNode *MemberOfTarget(const QString &name) const {
        std::vector<TVirtualNode *> likely, others;
        for (TVirtualNode *node = m_Variables.m_Tree.First(); node; node = node->Next()) {
            const auto &data = node->Data<TData>();
            const bool isStructure =
                data.Type.IsComposite() && !data.Type.IsPointer() && !data.Type.IsArray();
            if (isStructure && data.Location == m_pNode->Data<TData>().Contents && Child(node, name))
                (IsLikeOuterStructure(*node) ? likely : others).push_back(node);
        }
        const auto &found = likely.empty() ? others : likely;
        const bool isClear =
            std::ranges::all_of(found, [&](const auto *node) { return HaveSameMembers(*node, *found[0]); });
        return found.empty() || !isClear ? nullptr : Child(found[0], name);
    }

    void GoToElement() {
        const int base = m_pNode && m_pNode->Data<TData>().Type.IsComposite() ? 16 : 10;
        QString name;
        while (Take("[")) {
            bool isNumber = false;
            const uint index = m_Tokens.isEmpty() ? 0 : m_Tokens.takeFirst().toUInt(&isNumber, 0);
            if (!isNumber || !Take("]")) {
                m_IsKnown = false;
                return;
            }
            name += '[' + QString::number(index, base).toUpper() + ']';
        }
        GoTo(Child(m_pNode, name));
    }

    static bool IsWholeNumber(const TData &data) {
        return data.Value.size() > 1 && !data.BitCount && !data.Type.IsComposite() &&
               !data.Type.IsCharacter() && !data.Type.IsFloat();
    }

    QString TargetText(const TData &data) const {
        if (!data.Type.IsPointer() || data.Type.IsVoidPointer()) return "[Cannot evaluate value !]";
        // For a "char*", the address and the string are shown. If there is no string, the character is shown,
        // because the address alone would look like a character.
        if (data.Type.Word() == "char" && data.Type.Pointers == 1 && data.Value.contains(' '))
            return "[0x" + data.Value + "]";
        const int size = data.Type.Pointers > 1 ? FirstChild()->Data<TData>().Size
                                                : std::max(data.Type.Size(m_Variables.m_nDoubleSize), 1);
        return "[0x" + m_Variables.HexAt(data.Contents, size) + "]";
    }

    const TVariable &m_Variables;
    const TScope m_Scope;
    const QString m_Source;          // the file of the function that contains the expression
    const int m_nPC;                 // where the program is stopped
    const TDistance m_Farthest;      // variables with a larger distance are treated as unknown
    QStringList m_Tokens;            // the rest of the expression
    TVirtualNode *m_pNode = nullptr; // the current node; null if the variable is not accessible at the moment
    QString m_Origin;                // the variable's file, if another variable may be meant: " (other.c)"
    bool m_IsKnown = false;          // true if all names that have been evaluated exist
    bool m_IsTarget = false;         // true if the expression means the target of the current node
};

std::optional<QString> TVariable::ValueIn(const TScope &scope, const QString &expression, int pc) const {
    return TWatchExpression(*this, expression, scope, pc, TWatchExpression::OtherSource).Value();
}

std::optional<QString> TVariable::EvaluateWatchExpression(const QString &expression, int pc) const {
    return TWatchExpression(*this, expression, {{}, pc}, pc, TWatchExpression::OtherFunction).Value();
}
