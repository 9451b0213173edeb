#pragma once

#include "symbridge/AutoBuffer.h"

#include <cstdint>
#include <map>
#include <string>

// A variable, structure member, parameter or automatic variable.
struct CParamInfo {
    std::string m_Name;
    std::string m_TypeCode; // as the compiler wrote it; ResolveType fills the fields up to m_IsConst from it
    std::string m_Type;     // "BYTE", "const int" or a structure's name; empty when unknown
    std::string m_Dimensions; // "[4][2]"
    int m_PtrDepth = 0;
    bool m_IsStruct = false;
    bool m_IsConst = false;

    int m_Size = 0;
    int m_Addr = -1; // of a member: its byte offset; -1 none
    int m_Count = 0; // blocks of the function with a variable of this name; of several none has an address
    bool m_InFPlane = false;
    bool m_IsBitField = false;
    int m_BitWidth = 0;
    int m_BitPos = 0;

    int ElementSize() const; // of an array; otherwise the size of the variable
};

struct CStructInfo {
    std::string m_Name;
    std::string m_Kind; // "struct" or "union"
    int m_Size = 0;
    CAutoBuffer<CParamInfo> m_Members;
};

struct CFuncInfo {
    std::string m_Name;
    int m_StartAddr = 0;
    int m_EndAddr = 0;
    std::map<std::string, CParamInfo> m_Locals;
};

// Returns the name of a function: "main" for the symbol "_main". If the program and an interrupt call the
// same function, the interrupt has a copy with a name of its own: "i1_add" for the symbol "i1_add". Returns
// "" for symbols that are not functions.
std::string FunctionOfSymbol(const std::string &symbol);

// The types and global variables of one source file.
struct CGlobalFile {
    std::string m_Name;
    std::map<std::string, CStructInfo> m_Structs;
    std::map<std::string, CParamInfo> m_Vars; // by symbol: "_count", or "tools@count" if "_count" is taken
};

// The functions of one source file.
struct CAutoFile {
    std::string m_Name;
    std::map<std::string, CFuncInfo> m_Funcs;
};

// The program addresses of one source line.
struct CPcCounterInfo {
    int m_FileIndex = -1; // in the owning entry's m_Files
    std::uint32_t m_Line = 0;
    std::uint32_t m_FirstAddr = 0;
    std::uint32_t m_LastAddr = 0;
};

// The lines of one C source or listing that produced code.
struct CScdInfo {
    std::string m_Name;
    CAutoBuffer<std::string> m_Files;
    CAutoBuffer<CPcCounterInfo> m_Counters;
    bool m_IsLstFile = false; // the lines are those of a listing, for functions without a C source
};
