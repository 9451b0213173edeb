#pragma once

#include <set>

#include "sample/toolchain/c/Expressions.h"
#include "sample/toolchain/c/Scanner.h"

namespace fenncc {

struct TSymbol {
    TVariable *variable = nullptr;
    TFunction *function = nullptr;
    const TType *type = nullptr; // the type, if the symbol is the name of a typedef or enum
    TStructure *structure = nullptr;
    std::optional<std::int64_t> constant = {}; // value of an enum constant
};

struct TSpecifiers {
    const TType *type = nullptr;
    bool isTypedef = false, isStatic = false, isExtern = false, isInterrupt = false;
    TVariable::TMemoryKind memory = TVariable::Ram;
    int bank = 0;
};

struct TDeclarator {
    std::string name;
    TPosition position;
    const TType *type = nullptr;
    bool isFunction = false;
    std::vector<TVariable *> parameters;
    std::optional<int> address;
    int bit = 0;
};

// Parses the tokens of a C source file. Each method takes the tokens of one syntax element, such as a
// statement, and adds it to the program.
class TParser : private TExpressions {
public:
    TParser(std::vector<TToken> tokens, TMessages &messages, TProgram &program)
        : TExpressions(messages, program), m_Tokens(std::move(tokens)) {}

    void Run() {
        while (!AtEnd())
            RunGuarded([this] { Declaration(); });
        CheckCalls();
        LabelAmbiguousBlocks();
    }

private:
    static constexpr int LargestObject = 0x1000, DeepestNesting = 200;

    // ---- Tokens
    const TToken &Here() const { return m_Tokens[m_At]; }
    bool AtEnd() const { return Here().kind == TToken::End; }
    bool At(std::string_view mark) const { return Here().Is(mark); }
    bool Take(std::string_view mark) {
        if (!At(mark)) return false;
        ++m_At;
        return true;
    }
    // Takes the expected token. If it is missing, the error is reported at the previous token, which may be
    // on an earlier line. Parsing continues if a ";" or "{" is missing at the end of a line; otherwise the
    // rest of the statement is skipped.
    void Expect(std::string_view mark) {
        if (Take(mark)) return;
        const TCompileError error(m_Tokens[m_At - (m_At > 0)].position,
                                  "expected \"" + std::string(mark) + "\" before " + Here().Quoted(),
                                  Here().macro);
        if ((mark != ";" && mark != "{") || !Here().isFirst) throw error;
        m_Messages.Error(error);
    }
    // Returns the text that is missing after an element of a list: "end" if the statement ends here,
    // else a comma.
    std::string_view CommaOr(std::string_view end) const { return At(";") || At("{") ? end : ","; }
    std::string Name() {
        if (Here().kind != TToken::Name) Fail("expected name before " + Here().Quoted());
        return m_Tokens[m_At++].text;
    }
    [[noreturn]] void Fail(const std::string &text) const {
        throw TCompileError(Here().position, text, Here().macro);
    }
    using TExpressions::Fail;

    // Reports errors in "work" and continues after the statement or declaration that contains the error. Each
    // unknown name is reported only once, and not at all if its declaration was skipped.
    template <class TWork> void RunGuarded(TWork work) {
        const TContext context = m_Context;
        const std::size_t scopes = m_Scopes.size(), start = m_At;
        try {
            work();
        } catch (const TCompileError &error) {
            if (error.culprit.empty() || m_Skipped.insert(error.culprit).second) m_Messages.Error(error);
            m_Context = context;
            m_Scopes.resize(scopes);
            SkipStatement(start);
        }
    }
    void SkipStatement(std::size_t start);

    // ---- Symbols
    TSymbol *Find(const std::string &name) {
        for (auto scope = m_Scopes.rbegin(); scope != m_Scopes.rend(); ++scope)
            if (const auto found = scope->find(name); found != scope->end()) return &found->second;
        return nullptr;
    }
    bool IsType(const TToken &token); // true if the token can begin a declaration
    bool AtTypeWord() const;          // true if the current token is a word such as "int" or "struct"
    bool BelongsInFunction(const TToken &token);
    [[noreturn]] void FailMissingType();
    TCompileError UnknownNameError(const TToken &name);
    // Reports numbers with a fraction, such as "1.5". Not used for addresses such as "@0x06.3", in which the
    // digit after the point is the number of a bit.
    void CheckFraction() const {
        if (At(".") && m_Tokens[m_At + 1].kind == TToken::Number) Fail(NoFractions);
    }

    // ---- Types and declarations
    TSpecifiers Specifiers();
    const TType *StructureType(bool isUnion);
    void Members(TStructure &structure);
    const TType *EnumType();
    TDeclarator Declarator(const TType *type);
    void Address(const TType *type, TDeclarator &declarator);
    void Parameters(TDeclarator &declarator);
    const TType *TypeName() { return Declarator(Specifiers().type).type; }
    std::int64_t LongConstant();
    int ConstantNumber() { return static_cast<int>(LongConstant()); }

    void Declaration();
    void Declare(const TSpecifiers &specifiers, const TDeclarator &declarator, TStatement *block);
    static bool MayRedeclare(const TVariable &variable, const TType *type);
    TVariable &NewVariable(const TSpecifiers &specifiers, const TDeclarator &declarator, TStatement *block);
    void DeclareFunction(const TSpecifiers &specifiers, TDeclarator &declarator);
    void CheckInterrupt(TFunction &function);
    struct TNextFunction { // thrown if a function begins inside another one
        std::size_t start;
        std::string name;
    };
    void FunctionBody(TFunction &function);
    std::string LocalLabel(const std::string &name);
    TVariable &NewLocal(const std::string &name, const TType *type, TPosition position);
    void InitialValue(TVariable &variable, const TInitialValue &part, bool isOutermost = false);
    int InitialText(TVariable &variable, const TInitialValue &part);
    int InitialElements(TVariable &variable, const TInitialValue &part, bool isOutermost);
    void CheckCalls();
    void LabelAmbiguousBlocks();

    // ---- Statements
    TStatement *NewStatement(TStatement::TKind kind) {
        TStatement &statement = m_Program.statements.emplace_back();
        statement.kind = kind;
        statement.position = Here().position;
        return &statement;
    }
    TStatement *Statement();
    TStatement *Block(bool isSwitch);
    void CheckCases(TStatement &statement);
    TStatement *ForLoop();
    TStatement *Control(); // "if", "while", "do" and "switch"; otherwise calls Simple()
    void LocalDeclaration(TStatement *block);
    TStatement *Simple(); // "break", "continue", "return" and expressions

    // ---- Expressions
    TOperand Expression();
    TOperand Assignment();
    TOperand Conditional();
    TOperand Operation(int level);
    TOperand Unary();
    TOperand Postfix();
    TOperand Primary();
    TOperand Call(TFunction &function, TPosition position);
    TOperand TextConstant();
    std::string Text(); // joins adjacent string literals

    TOperand AssignWithOperator(TOperand target, const std::string &op, TOperand value, bool returnsOldValue);

    std::vector<TToken> m_Tokens;
    std::size_t m_At = 0;
    std::vector<std::map<std::string, TSymbol>> m_Scopes = {{}};
    struct TContext {
        TFunction *function = nullptr;
        int loops = 0, switches = 0, nesting = 0;
        bool isBranch = false; // true if the next block belongs to an "if", and may be followed by "else"
    } m_Context;
    // Names that are not reported as unknown, because they have already been reported or their
    // declaration was skipped.
    std::set<std::string> m_Skipped;
    std::map<std::string, int> m_Labels; // number of local variables by function and name
    int m_Texts = 0;
};

} // namespace fenncc
