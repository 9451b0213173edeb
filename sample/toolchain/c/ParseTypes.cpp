// Part of TParser: types and declarators.
#include "sample/toolchain/c/Parser.h"

#include <algorithm>
#include <set>

namespace fenncc {

std::int64_t TParser::LongConstant() {
    const TOperand value = Conditional();
    if (!value->IsNumber()) Fail(value, "expected constant");
    return value->number;
}

static bool IsNumberWord(const std::string &word) {
    static const std::set<std::string_view> words = {"char", "short", "int", "long", "signed", "unsigned"};
    return words.contains(word);
}

static bool IsStatementWord(const std::string &word) {
    static const std::set<std::string_view> words = {"if",    "else",     "while",  "do",
                                                     "for",   "switch",   "case",   "default",
                                                     "break", "continue", "return", "goto"};
    return words.contains(word);
}

// Returns true if the token seems to begin or end a statement. Outside of functions, this is an error.
bool TParser::BelongsInFunction(const TToken &token) {
    return !IsType(token) && (token.kind != TToken::Name || IsStatementWord(token.text) || Find(token.text));
}

// Reports a missing type. If a name is followed by another name or by "*", it was probably meant as a type,
// and is reported as not defined.
void TParser::FailMissingType() {
    if (Here().Is("include") || Here().Is("define")) Fail("expected \"#\" before " + Here().Quoted());
    const bool isName = Here().kind == TToken::Name;
    if (isName && (m_Tokens[m_At + 1].kind != TToken::Mark || m_Tokens[m_At + 1].Is("*")))
        throw UnknownNameError(Here());
    Fail("expected type before " + Here().Quoted());
}

// Returns the error for a name that is not defined or that is not allowed here.
TCompileError TParser::UnknownNameError(const TToken &name) {
    const TSymbol *symbol = Find(name.text);
    if (symbol && symbol->function) return {name.position, "expected \"(\" after " + name.Quoted()};
    if (name.Is("else")) return {name.position, name.Quoted() + " without \"if\""};
    if (name.Is("case") || name.Is("default"))
        return {name.position, name.Quoted() + " is only allowed directly inside a \"switch\""};
    if (name.Is("goto") || name.Is("float") || name.Is("double") || name.Is("asm"))
        return {name.position, name.Quoted() + " is not supported"};
    if (IsStatementWord(name.text)) return {name.position, "expected expression before " + name.Quoted()};
    return {name.position, name.Quoted() + (At("(") ? " is not declared" : " is not defined"), name.text};
}

bool TParser::AtTypeWord() const {
    const std::string &word = Here().text;
    return Here().kind == TToken::Name && (IsNumberWord(word) || word == "struct" || word == "union" ||
                                           word == "enum" || word == "void" || word == "bit");
}

bool TParser::IsType(const TToken &token) {
    static const std::set<std::string_view> words = {"const",    "volatile", "static", "extern",   "typedef",
                                                     "register", "auto",     "FPLANE", "RPLANE",   "inline",
                                                     "bank1",    "bank2",    "bank3",  "struct",   "union",
                                                     "enum",     "void",     "bit",    "interrupt"};
    if (token.kind != TToken::Name) return false;
    const TSymbol *symbol = Find(token.text);
    return words.contains(token.text) || IsNumberWord(token.text) || (symbol && symbol->type);
}

TSpecifiers TParser::Specifiers() {
    TSpecifiers result;
    std::set<std::string> words;
    for (; IsType(Here()); ++m_At) {
        const std::string &word = Here().text;
        const TSymbol *symbol = Find(word);
        const bool isNamed = symbol && symbol->type;
        if (isNamed && (result.type || std::any_of(words.begin(), words.end(), IsNumberWord)))
            break;                              // a variable that has the name of a type
        if (result.type && AtTypeWord()) break; // the type of the next declaration
        if (word == "struct" || word == "union")
            result.type = StructureType(word == "union");
        else if (word == "enum")
            result.type = EnumType();
        else if (word == "void")
            result.type = Make({});
        else if (word == "bit")
            result.type = Make({TType::Bit, 1});
        else if (isNamed)
            result.type = symbol->type;
        else if (!words.insert(word).second && word == "long")
            Fail("\"long long\" is not supported");
    }
    if (!result.type && std::none_of(words.begin(), words.end(), IsNumberWord)) FailMissingType();
    if (!result.type)
        result.type = Integer(words.contains("char")   ? 1
                              : words.contains("long") ? 4
                                                       : 2,
                              !words.contains("unsigned"));
    result.type = WithConst(result.type, words.contains("const"));
    result.isTypedef = words.contains("typedef");
    result.isExtern = words.contains("extern");
    result.isStatic = words.contains("static") || (words.contains("inline") && !result.isExtern);
    result.isInterrupt = words.contains("interrupt");
    if (words.contains("RPLANE")) result.memory = TVariable::RPlane;
    for (const int bank : {1, 2, 3})
        if (words.contains("bank" + std::to_string(bank))) result.bank = bank;
    return result;
}

// Stops at the last token of the type, because Specifiers() moves past this token.
const TType *TParser::StructureType(bool isUnion) {
    ++m_At;
    const std::string name = Here().kind == TToken::Name ? Name() : "";
    const std::string key = "struct " + name;
    TSymbol *symbol = name.empty() ? nullptr : Find(key);
    const bool isNew = !symbol || (At("{") && !m_Scopes.back().contains(key));
    TStructure *structure = isNew ? &m_Program.structures.emplace_back() : symbol->structure;
    if (isNew) {
        structure->name = name;
        structure->isUnion = isUnion;
        if (!name.empty()) m_Scopes.back()[key].structure = structure;
    }
    if (At("{")) {
        if (structure->isComplete) Fail("\"" + name + "\" is already defined");
        Members(*structure);
    } else {
        --m_At;
    }
    TType type{TType::Structure};
    type.structure = structure;
    return Make(type);
}

// Sets the position of a member. "offset" and "bit" are the position after the previous member, and are
// updated. Bit fields fill a byte from its lowest bit. A field that does not fit into the rest of the byte
// begins in the next byte.
static void PlaceMember(TMember &member, TStructure &structure, int &offset, int &bit) {
    const bool isField = member.width >= 0;
    if (structure.isUnion) offset = bit = 0;
    if (bit > 0 && (!isField || member.width == 0 || bit + member.width > 8)) ++offset, bit = 0;
    member.offset = offset;
    member.bit = bit;
    if (isField) {
        offset += (bit + member.width) / 8;
        bit = (bit + member.width) % 8;
    } else {
        offset += member.type->Size();
        member.width = 0;
    }
    structure.size = std::max(structure.size, offset + (bit > 0));
}

void TParser::Members(TStructure &structure) {
    int offset = 0, bit = 0; // position after the last member
    Expect("{");
    while (!At("}")) {
        const TSpecifiers specifiers = Specifiers();
        do {
            TDeclarator declarator;
            declarator.type = specifiers.type;
            if (!At(":")) declarator = Declarator(specifiers.type);
            // The whole structure is either in RAM or in the program memory, so a member's own "const" must
            // not decide where the member is.
            TMember member{declarator.name, WithoutConst(declarator.type), 0, 0, -1};
            member.isReadOnly = declarator.type->isConst;
            if (Take(":")) {
                member.width = ConstantNumber();
                if (member.width < 0 || member.width > std::min(8 * member.type->Size(), 16))
                    Fail("invalid width of bit field");
                if (member.type->kind == TType::Integer) member.type = Integer(member.type->bytes, false);
            } else if (declarator.name.empty() || declarator.isFunction || member.type->Size() == 0) {
                if (member.type->Element().structure == &structure)
                    Fail("structure cannot contain itself; use a pointer");
                CheckMembers(member.type, declarator.position);
                if (declarator.isFunction) Fail("expected \"}\" before function \"" + declarator.name + "\"");
                if (declarator.name.empty()) Fail("expected name before " + Here().Quoted());
                Fail("\"" + declarator.name + "\" has an unknown size");
            }
            PlaceMember(member, structure, offset, bit);
            if (!member.name.empty()) structure.members.push_back(member);
        } while (Take(","));
        Expect(";");
    }
    if (structure.size > LargestObject) Fail("structure is too large");
    structure.isComplete = true;
}

const TType *TParser::EnumType() {
    ++m_At;
    const std::string key = "enum " + (Here().kind == TToken::Name ? Name() : "");
    if (!At("{")) {
        const TSymbol *symbol = Find(key);
        --m_At;
        return symbol ? symbol->type : Int();
    }
    const TType *&type = m_Scopes.back()[key].type;
    type = Int();
    for (std::int64_t next = 0; ++m_At, !At("}"); ++next) {
        const std::string name = Name();
        if (m_Scopes.back().contains(name))
            throw TCompileError(m_Tokens[m_At - 1].position, "\"" + name + "\" is already defined");
        if (Take("=")) next = LongConstant();
        if (const TType *own = TypeOf(next); own->bytes > type->bytes) type = own;
        m_Scopes.back()[name] = {.constant = next};
        if (At("}")) break;
        if (!At(",")) Expect(CommaOr("}"));
    }
    return type;
}

TDeclarator TParser::Declarator(const TType *type) {
    while (Take("*")) {
        type = PointerTo(type);
        for (; At("const") || At("volatile"); ++m_At)
            type = WithConst(type, At("const"));
    }
    TDeclarator result;
    result.position = Here().position;
    if (At("(")) Fail("parentheses in declarations are not supported");
    if (Here().kind == TToken::Name) result.name = Name();
    if (At("(")) {
        result.isFunction = true;
        Parameters(result);
    }
    std::vector<int> counts;
    while (Take("[")) {
        counts.push_back(At("]") && counts.empty() ? 0 : ConstantNumber());
        if (counts.back() < (counts.size() == 1 ? 0 : 1) || counts.back() > LargestObject)
            Fail("invalid array size");
        Expect("]");
    }
    for (; !counts.empty(); counts.pop_back()) {
        type = ArrayOf(type, counts.back());
        if (type->Size() > LargestObject) Fail("array is too large");
    }
    if (Take("@")) Address(type, result);
    result.type = type;
    return result;
}

// Reads the address after "@", such as "0x06". For a bit, this is "0x06.3" or 51 (6 * 8 + 3).
void TParser::Address(const TType *type, TDeclarator &declarator) {
    if (AtEnd() || !m_Tokens[m_At + 1].Is(".")) {
        const int number = ConstantNumber();
        if (number < 0 || number > 0xFFFF) Fail("address is out of range");
        const bool isBit = type->kind == TType::Bit;
        declarator.address = isBit ? number / 8 : number;
        declarator.bit = isBit ? number % 8 : 0;
        return;
    }
    const auto number = [this](const std::string &name, int last) {
        if (Here().kind != TToken::Number) Fail("expected " + name + " before " + Here().Quoted());
        if (Here().number < 0 || Here().number > last) Fail(name + " is out of range");
        return static_cast<int>(m_Tokens[m_At++].number);
    };
    declarator.address = number("address", 0xFFFF);
    ++m_At; // the "."
    declarator.bit = number("bit number", 7);
    if (type->kind != TType::Bit)
        throw TCompileError(declarator.position, "only variables of type \"bit\" can have a bit number");
}

void TParser::Parameters(TDeclarator &declarator) {
    Expect("(");
    if (At("void") && m_Tokens[m_At + 1].Is(")")) ++m_At;
    while (!At(")")) {
        TDeclarator parameter = Declarator(Specifiers().type);
        if (parameter.type->kind == TType::Array) parameter.type = PointerTo(parameter.type->of);
        if (parameter.type->kind == TType::Structure || parameter.type->Size() == 0)
            Fail("parameters must be numbers or pointers");
        TVariable &variable = m_Program.locals.emplace_back();
        variable.name = parameter.name;
        variable.isReadOnly = parameter.type->isConst;
        variable.type = WithoutConst(parameter.type);
        variable.position = parameter.position;
        declarator.parameters.push_back(&variable);
        if (!At(")")) Expect(CommaOr(")"));
    }
    Expect(")");
}

} // namespace fenncc
