#include "symbridge/HiTech2Zent.h"

#include "tools/common/Files.h"
#include "tools/common/Paths.h"
#include "tools/common/Text.h"

#include <filesystem>
#include <optional>

CAutoBuffer<std::string> SplitText(std::string_view text, std::string_view separators) {
    CAutoBuffer<std::string> pieces;
    for (auto start = text.find_first_not_of(separators); start != text.npos;) {
        const auto end = text.find_first_of(separators, start);
        pieces.Add(std::string(text.substr(start, end - start)));
        start = text.find_first_not_of(separators, end);
    }
    return pieces;
}

std::string FunctionOfSymbol(const std::string &symbol) {
    if (symbol.starts_with('_')) return symbol.substr(1);
    return symbol.starts_with("i1_") || symbol.starts_with("i2_") ? symbol : "";
}

void CHiTech2Zent::Run(const std::string &commandFile) {
    std::error_code error;
    if (!std::filesystem::exists(commandFile, error)) {
        m_Errors.push_back(commandFile + "\nPath is not exist!");
        return;
    }
    if (!ReadCommandFile(commandFile)) return;
    WriteCfnFile(m_OutCfnPath);
    WriteScdFile(m_OutScdPath);
}

bool CHiTech2Zent::ReadCommandFile(const std::string &path) {
    std::vector<std::string> lines;
    if (!ReadLines(path, lines)) return false;

    for (const std::string &line : lines) {
        const std::string text = line.substr(std::min(line.find_first_not_of(' '), line.size()));
        auto valueOf = [&](std::string_view option) -> std::optional<std::string> {
            if (!text.starts_with(option)) return {};
            return std::string(Trimmed(std::string_view(text).substr(option.size())));
        };
        if (text.starts_with("-f ")) {
            const std::string file = text.substr(3); // unlike the other values, this one is not trimmed
            if (ExtensionOf(file) == ".sdb" && !ReadSdbFile(file)) return false;
            if (ExtensionOf(file) == ".sym" && !ReadSymFile(file)) return false;
        } else if (auto cfn = valueOf("-out_cfn ")) {
            m_OutCfnPath = *cfn;
        } else if (auto scd = valueOf("-out_scd ")) {
            m_OutScdPath = *scd;
        } else if (auto source = valueOf("-src ")) {
            if (!source->empty()) m_SrcFiles.Add(*source);
        } else if (auto listing = valueOf("-lst ")) {
            if (!ReadLstFile(*listing)) return false;
        } else if (auto startup = valueOf("-lst_start ")) {
            if (!ReadStartupLstFile(*startup)) return false;
        }
    }
    return true;
}

bool CHiTech2Zent::ReadLines(const std::string &path, std::vector<std::string> &lines) {
    const auto content = ReadWholeFile(path);
    if (!content) {
        m_Errors.push_back("cannot read \"" + path + "\"");
        return false;
    }
    const auto views = LinesOf(*content);
    lines.assign(views.begin(), views.end());
    return true;
}

std::string CHiTech2Zent::FindSrcPath(const std::string &name) const {
    for (const std::string &source : m_SrcFiles)
        if (FileNameOf(source) == FileNameOf(name)) return source;
    return {};
}

const CStructInfo *CHiTech2Zent::FindStruct(const std::string &name, const CGlobalFile *first) const {
    auto findIn = [&](const CGlobalFile &file) {
        const auto found = file.m_Structs.find(name);
        return found == file.m_Structs.end() ? nullptr : &found->second;
    };
    if (const CStructInfo *own = first ? findIn(*first) : nullptr) return own;
    for (const CGlobalFile &file : m_GlobalFiles)
        if (const CStructInfo *info = findIn(file)) return info;
    const auto other = m_OtherStructs.find(name);
    return other == m_OtherStructs.end() ? nullptr : &other->second;
}
