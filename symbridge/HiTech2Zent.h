#pragma once

#include "symbridge/Records.h"

#include <map>
#include <string>
#include <vector>

// Turns the outside compiler's debug files into the variable table (.cfn) and the source correlation (.scd).
//
// The readers return false when a file cannot be read: the run ends there and nothing is written. Other
// faults are noted in m_Errors, and the run goes on.
class CHiTech2Zent {
public:
    // The whole run. It was a success when m_Errors is empty afterwards.
    void Run(const std::string &commandFile);

    // The lines of the command file act in their order: "-src" before the "-f" of the .sdb file that it
    // selects from, the .sdb file before the .sym file, and that before "-lst".
    bool ReadCommandFile(const std::string &path);
    bool ReadSdbFile(const std::string &path);
    bool ReadSymFile(const std::string &path);
    bool ReadLstFile(const std::string &path);
    bool ReadStartupLstFile(const std::string &path);

    // An empty path asks for no file.
    void WriteCfnFile(const std::string &path);
    void WriteScdFile(const std::string &path);

    void ResolveType(CParamInfo &info) const;
    // The first "-src" path with the same file name; empty when there is none.
    std::string FindSrcPath(const std::string &name) const;
    // Looks in the given source first, then in all sources and in other files. Returns null if none of them
    // defines the type.
    const CStructInfo *FindStruct(const std::string &name, const CGlobalFile *first = nullptr) const;

    bool ReadLines(const std::string &path, std::vector<std::string> &lines);

    CAutoBuffer<std::string> m_SrcFiles;
    std::map<std::string, std::vector<std::string>>
        m_FuncFileMap;                        // function to the names of its source files
    std::map<std::string, CScdInfo> m_ScdMap; // by the file name of the source or listing
    CAutoBuffer<CGlobalFile> m_GlobalFiles;
    CAutoBuffer<CAutoFile> m_AutoFiles;
    std::map<std::string, CStructInfo> m_OtherStructs; // of files that are not converted, such as headers
    std::string m_OutCfnPath;
    std::string m_OutScdPath;
    std::vector<std::string> m_Errors;
};
