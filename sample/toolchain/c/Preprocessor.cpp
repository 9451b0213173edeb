#include "sample/toolchain/c/Preprocessor.h"

#include <algorithm>
#include <filesystem>

#include "tools/common/Files.h"
#include "tools/common/Paths.h"
#include "tools/common/Text.h"

namespace fenncc {

static constexpr std::size_t DeepestInclude = 16, MostTokens = 1'000'000;

void TPreprocessor::Define(const std::string &definition) {
    const auto equals = std::min(definition.find('='), definition.size());
    TMacro macro;
    if (equals < definition.size()) macro.body = Scan(std::string_view(definition).substr(equals + 1), 0);
    m_Macros[definition.substr(0, equals)] = macro;
}

std::vector<TToken> TPreprocessor::Read(const std::string &path) {
    ReadFile(path, {});
    if (!m_Conditions.empty())
        throw TCompileError(m_Conditions.back().position, "\"#if\" without \"#endif\"");
    TToken end;
    end.text = "end of file";
    end.position = m_Result.empty() ? TPosition{0, 1} : m_Result.back().position;
    m_Result.push_back(end);
    return std::move(m_Result);
}

void TPreprocessor::ReadFile(const std::string &path, TPosition from) {
    if (std::count(m_Once.begin(), m_Once.end(), path)) return;
    const auto content = ReadWholeFile(path);
    if (!content) throw TCompileError(from, "cannot read \"" + path + "\"");
    if (std::count(m_OpenFiles.begin(), m_OpenFiles.end(), path))
        throw TCompileError(from, "\"" + path + "\" includes itself");
    if (m_OpenFiles.size() == DeepestInclude) throw TCompileError(from, "too many nested \"#include\" files");
    m_OpenFiles.push_back(path);
    auto &files = m_Messages.files;
    const auto file = std::find(files.begin(), files.end(), path) - files.begin();
    if (file == std::ssize(files)) files.push_back(path);

    std::string text;
    for (const std::string_view line : LinesOf(*content))
        text.append(line) += '\n';
    const TTokens tokens = Scan(text, static_cast<int>(file));
    for (std::size_t at = 0; at < tokens.size();) {
        if (tokens[at].Is("#") && tokens[at].isFirst) {
            TTokens line;
            while (++at < tokens.size() && !tokens[at].isFirst)
                line.push_back(tokens[at]);
            Directive(line);
        } else if (!m_Conditions.empty() && !m_Conditions.back().isActive) {
            ++at;
        } else {
            std::vector<std::string> open;
            Expand(tokens, at, open, m_Result);
        }
    }
    m_OpenFiles.pop_back();
}

void TPreprocessor::Directive(const TTokens &line) {
    if (line.empty()) return;
    const std::string &name = line[0].text;
    if (name.starts_with("if") || name.starts_with("el") || name == "endif")
        return ConditionDirective(name, line);
    if (!m_Conditions.empty() && !m_Conditions.back().isActive) return;
    if (name == "include") return Include(line);
    if (name == "define") return DefineMacro(line);
    if (name == "undef" && line.size() > 1) {
        m_Macros.erase(line[1].text);
    } else if (name == "pragma") {
        if (line.size() > 1 && line[1].text == "once") m_Once.push_back(m_OpenFiles.back());
    } else {
        std::string text = name == "error" ? "" : "unknown directive \"#" + name + "\"";
        for (std::size_t i = 1; i < line.size() && name == "error"; ++i)
            text += (i > 1 && line[i].isSpaced ? " " : "") + line[i].text;
        throw TCompileError(line[0].position, text);
    }
}

void TPreprocessor::ConditionDirective(const std::string &name, const TTokens &line) {
    if (name.starts_with("if")) {
        const bool outer = m_Conditions.empty() || m_Conditions.back().isActive;
        bool holds = false;
        if (outer && name == "if")
            holds = Evaluate(line);
        else if (outer)
            holds = m_Macros.contains(line.size() > 1 ? line[1].text : "") == (name == "ifdef");
        m_Conditions.push_back({holds, holds, outer, line[0].position});
        return;
    }
    if (m_Conditions.empty()) throw TCompileError(line[0].position, "\"#" + name + "\" without \"#if\"");
    TCondition &condition = m_Conditions.back();
    if (name == "endif") return m_Conditions.pop_back();
    condition.isActive = condition.outerActive && !condition.wasActive && (name == "else" || Evaluate(line));
    condition.wasActive |= condition.isActive;
}

void TPreprocessor::Include(const TTokens &line) {
    std::string name;
    for (std::size_t i = 1; i < line.size(); ++i) // <name.h> consists of several tokens
        if (!line[i].Is("<") && !line[i].Is(">")) name += line[i].text;
    if (name.empty()) throw TCompileError(line[0].position, "expected file name after \"#include\"");
    std::vector<std::string> folders = {FolderOf(m_OpenFiles.back())};
    folders.insert(folders.end(), m_Folders.begin(), m_Folders.end());
    for (const std::string &folder : folders)
        if (const std::filesystem::path path = FindInFolder(folder, name); !path.empty())
            // A file that is included from different folders must always have the same path.
            return ReadFile(path.lexically_normal(), line[0].position);
    throw TCompileError(line[0].position, "cannot find \"" + name + "\"");
}

void TPreprocessor::DefineMacro(const TTokens &line) {
    if (line.size() < 2 || line[1].kind != TToken::Name)
        throw TCompileError(line[0].position, "expected name after \"#define\"");
    TMacro macro;
    std::size_t body = 2;
    if (line.size() > 2 && line[2].Is("(") && !line[2].isSpaced) {
        macro.hasParameters = true;
        while (++body < line.size() && !line[body].Is(")"))
            if (!line[body].Is(",")) macro.parameters.push_back(line[body].text);
        ++body;
    }
    if (body < line.size()) macro.body.assign(line.begin() + static_cast<std::ptrdiff_t>(body), line.end());
    for (TToken &part : macro.body)
        part.macro = line[1].text;
    m_Macros[line[1].text] = macro;
}

// Returns the arguments of a macro. "at" has to be the index of the "(", and is moved past the closing ")".
std::vector<std::vector<TToken>> TPreprocessor::Arguments(const TTokens &tokens, std::size_t &at) const {
    const TPosition position = tokens[at].position;
    std::vector<TTokens> arguments(1);
    for (int depth = 0; at < tokens.size(); ++at) {
        const TToken &token = tokens[at];
        if (token.Is(")") && --depth == 0) return ++at, arguments;
        if (token.Is(",") && depth == 1)
            arguments.emplace_back();
        else if (depth > 0)
            arguments.back().push_back(token);
        if (token.Is("(")) ++depth;
    }
    throw TCompileError(position, "expected \")\"");
}

// Appends the token at index "at" to the result, or the expansion of its macro, and moves "at" past it.
// "open" contains the macros that are being expanded, so that none of them is expanded again.
void TPreprocessor::Expand(const TTokens &tokens, std::size_t &at, std::vector<std::string> &open,
                           TTokens &result) {
    TToken token = tokens[at++];
    token.isFinal |= std::count(open.begin(), open.end(), token.text) > 0;
    const auto found = m_Macros.find(token.text);
    const bool isMacro = token.kind == TToken::Name && found != m_Macros.end() && !token.isFinal &&
                         (!found->second.hasParameters || (at < tokens.size() && tokens[at].Is("(")));
    if (!isMacro) {
        if (!token.error.empty()) throw TCompileError(token.position, token.error);
        if (result.size() == MostTokens) throw TCompileError(token.position, "source file is too long");
        return result.push_back(token);
    }
    const TMacro &macro = found->second;
    std::vector<TTokens> arguments;
    if (macro.hasParameters) arguments = Arguments(tokens, at);
    if (macro.hasParameters && arguments.size() != std::max<std::size_t>(macro.parameters.size(), 1))
        throw TCompileError(token.position, "wrong number of arguments for \"" + token.text +
                                                "\"; expected " + std::to_string(macro.parameters.size()));

    TTokens body;
    for (const TToken &part : macro.body) {
        const auto parameter = std::find(macro.parameters.begin(), macro.parameters.end(), part.text);
        if (part.kind == TToken::Name && parameter != macro.parameters.end()) {
            const TTokens &argument =
                arguments[static_cast<std::size_t>(parameter - macro.parameters.begin())];
            for (std::size_t i = 0; i < argument.size();)
                Expand(argument, i, open, body);
        } else {
            body.push_back(part);
        }
    }
    for (TToken &part : body)
        part.position = token.position;
    open.push_back(token.text);
    for (std::size_t i = 0; i < body.size();)
        Expand(body, i, open, result);
    open.pop_back();
}

std::int64_t TPreprocessor::Evaluate(const TTokens &line) {
    TTokens tokens;
    for (std::size_t at = 1; at < line.size();) {
        if (line[at].Is("defined")) {
            const bool isEnclosed = at + 1 < line.size() && line[at + 1].Is("(");
            TToken token = line[at];
            token.kind = TToken::Number;
            at += isEnclosed ? 2 : 1;
            token.number = at < line.size() && m_Macros.contains(line[at].text);
            at += isEnclosed ? 2 : 1;
            tokens.push_back(token);
        } else {
            std::vector<std::string> open;
            Expand(line, at, open, tokens);
        }
    }
    tokens.emplace_back().position = line[0].position;
    std::size_t at = 0;
    const std::int64_t value = Operation(tokens, at, 1);
    if (at + 1 != tokens.size())
        throw TCompileError(line[0].position, "unexpected \"" + tokens[at].text + "\"");
    return value;
}

std::int64_t TPreprocessor::Operand(const TTokens &tokens, std::size_t &at) {
    const TToken &token = tokens[at];
    if (token.kind == TToken::End) throw TCompileError(token.position, "expected expression");
    ++at;
    if (token.Is("!")) return !Operand(tokens, at);
    if (token.Is("-")) return -Operand(tokens, at);
    if (!token.Is("(")) return token.number; // 0 for a name that is not a macro
    const std::int64_t value = Operation(tokens, at, 1);
    if (!tokens[at].Is(")")) throw TCompileError(token.position, "expected \")\"");
    ++at;
    return value;
}

std::int64_t TPreprocessor::Operation(const TTokens &tokens, std::size_t &at, int level) {
    std::int64_t value = Operand(tokens, at);
    for (int found; (found = tokens[at].Precedence()) >= level;) {
        const std::string op = tokens[at++].text;
        if (!Calculate(op, value, Operation(tokens, at, found + 1), value))
            throw TCompileError(tokens[at - 1].position, "division by 0");
        value = static_cast<std::int32_t>(value);
    }
    return value;
}

} // namespace fenncc
