#pragma once

#include "symbridge/Records.h"

#include <map>
#include <string>
#include <vector>

// Converts the debug files of the external C compiler into two files for the IDE: the variable table (.cfn),
// and the source correlation (.scd), which contains the program addresses of each source line.
//
// The Read functions return false if a file cannot be read. Run() then stops and writes nothing. All errors
// are added to m_Errors. After other errors, the conversion continues.
class CHiTech2Zent {
public:
    // Performs a complete conversion. It was successful if m_Errors is empty afterwards.
    void Run(const std::string &commandFile);

    // Reads the command file, and the files that it names, in the order of its lines. The source files
    // ("-src") must come first, then the .sdb file, the .sym file and the listings ("-lst"), because each
    // file needs data from the previous ones.
    bool ReadCommandFile(const std::string &path);
    bool ReadSdbFile(const std::string &path);
    bool ReadSymFile(const std::string &path);
    bool ReadLstFile(const std::string &path);
    bool ReadStartupLstFile(const std::string &path);

    // These functions do nothing if the path is empty.
    void WriteCfnFile(const std::string &path);
    void WriteScdFile(const std::string &path);

    // Sets the type of a variable from its m_TypeCode.
    void ResolveType(CParamInfo &info) const;
    // Returns the first "-src" path that has the same file name as "name", or "" if there is none.
    std::string FindSrcPath(const std::string &name) const;
    // Returns the structure with this name. Searches in "first" if it is not null, then in all source files,
    // then in other files such as headers. Returns null if none of them defines the structure.
    const CStructInfo *FindStruct(const std::string &name, const CGlobalFile *first = nullptr) const;

    bool ReadLines(const std::string &path, std::vector<std::string> &lines);

    CAutoBuffer<std::string> m_SrcFiles;
    // For each function name, the source files that define such a function. Several files may define static
    // functions with the same name.
    std::map<std::string, std::vector<std::string>> m_FuncFileMap;
    // The key is the file name of the source or listing. For an interrupt's own copies of functions, "i1" or
    // "i2" follows the name.
    std::map<std::string, CScdInfo> m_ScdMap;
    CAutoBuffer<CGlobalFile> m_GlobalFiles;
    CAutoBuffer<CAutoFile> m_AutoFiles;
    std::map<std::string, CStructInfo> m_OtherStructs; // from files that are not converted, such as headers
    std::string m_OutCfnPath;
    std::string m_OutScdPath;
    std::vector<std::string> m_Errors;
};
