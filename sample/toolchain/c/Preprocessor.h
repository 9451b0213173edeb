#pragma once

#include <map>
#include <string>
#include <vector>

#include "sample/toolchain/c/Scanner.h"

namespace fenncc {

// Reads a source file and the files that it includes, executes the directives and replaces the macros.
class TPreprocessor {
public:
    TPreprocessor(TMessages &messages, std::vector<std::string> includeFolders)
        : m_Messages(messages), m_Folders(std::move(includeFolders)) {}
    void Define(const std::string &definition); // "NAME" or "NAME=value"
    std::vector<TToken> Read(const std::string &path);

private:
    struct TMacro {
        bool hasParameters = false;
        std::vector<std::string> parameters;
        std::vector<TToken> body;
    };
    // An "#if" whose "#endif" has not been read yet.
    struct TCondition {
        bool isActive;    // true if the current branch is compiled
        bool wasActive;   // true if the current or an earlier branch is compiled
        bool outerActive; // true if the code around the "#if" is compiled
        TPosition position;
    };
    using TTokens = std::vector<TToken>;

    void ReadFile(const std::string &path, TPosition from);
    void Directive(const TTokens &line);
    void ConditionDirective(const std::string &name, const TTokens &line);
    void Include(const TTokens &line);
    void DefineMacro(const TTokens &line);
    void Expand(const TTokens &tokens, std::size_t &at, std::vector<std::string> &open, TTokens &result);
    std::vector<TTokens> Arguments(const TTokens &tokens, std::size_t &at) const;
    std::int64_t Evaluate(const TTokens &line);
    std::int64_t Operand(const TTokens &tokens, std::size_t &at);
    std::int64_t Operation(const TTokens &tokens, std::size_t &at, int level);

    TMessages &m_Messages;
    std::vector<std::string> m_Folders, m_OpenFiles, m_Once;
    std::map<std::string, TMacro> m_Macros;
    std::vector<TCondition> m_Conditions;
    TTokens m_Result;
};

} // namespace fenncc
