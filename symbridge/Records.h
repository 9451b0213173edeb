#pragma once

#include "symbridge/AutoBuffer.h"

#include <cstdint>
#include <map>
#include <string>

// A variable, structure member, parameter or automatic variable.
struct CParamInfo {
    std::string m_Name;
    // The compiler's code for the type. ResolveType() converts it to the fields from m_Type to m_IsConst.
    std::string m_TypeCode;
    std::string m_Type;       // "BYTE", "const int" or the name of a structure; "" if unknown
    std::string m_Dimensions; // "[4][2]"
    int m_PtrDepth = 0;
    bool m_IsStruct = false;
    bool m_IsConst = false;

    int m_Size = 0;
    int m_Addr = -1; // for a member, its offset in bytes; -1: unknown
    // The number of blocks in the function that have a variable with this name. If there are several blocks,
    // none of these variables gets an address, because the .sym file does not show which address belongs to
    // which block.
    int m_BlockCount = 0;
    bool m_InFPlane = false; // true for global variables outside of the section "CODE"
    bool m_IsBitField = false;
    int m_BitWidth = 0;
    int m_BitPos = 0;

    int ElementSize() const; // the whole size if the variable is not an array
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

// Returns the name of a function, such as "main" for the symbol "_main". If the program and an interrupt call
// the same function, the interrupt has its own copy, whose name is the whole symbol: "i1_add". Returns "" for
// symbols of any other form.
std::string FunctionOfSymbol(const std::string &symbol);

// The types and global variables of one source file.
struct CGlobalFile {
    std::string m_Name;
    std::map<std::string, CStructInfo> m_Structs;
    // The key is the compiler's symbol: "_count", or "tools@count" for a static variable in tools.c if
    // another source file already has a variable with the symbol "_count".
    std::map<std::string, CParamInfo> m_Vars;
};

// The functions of one source file.
struct CAutoFile {
    std::string m_Name;
    std::map<std::string, CFuncInfo> m_Funcs;
};

// The program addresses of one source line.
struct CPcCounterInfo {
    int m_FileIndex = -1; // index in CScdInfo::m_Files
    std::uint32_t m_Line = 0;
    std::uint32_t m_FirstAddr = 0;
    std::uint32_t m_LastAddr = 0;
};

// The lines of one C source file or listing that produced code.
struct CScdInfo {
    std::string m_Name;
    CAutoBuffer<std::string> m_Files;
    CAutoBuffer<CPcCounterInfo> m_Counters;
    bool m_IsLstFile = false; // true: the functions have no C source, and the lines are those of a listing
};
