#include "ide/project/FileFilters.h"

#include <QStringList>

static const struct {
    const char *Extension, *Filter;
} Filters[] = {{"c", "source files (*.c)"},
               {"h", "header files (*.h)"},
               {"asm", "assembly files (*.asm)"},
               {"inc", "include files for assembly (*.inc)"},
               {"lib", "Library files (*.lib)"},
               {"lpp", "Library files (*.lpp)"},
               {"o", "O files (*.o)"},
               {"p1", "p1 files (*.p1)"},
               {"obj", "Object files (*.obj)"},
               {"txt", "text files (*.txt)"},
               {"lcd", "LCD files (*.lcd)"},
               {"*", "All files (*.*)"}};

static const struct {
    const char *Group, *Extensions;
} Groups[] = {{"C Source Files (*.c)", "c h asm inc txt *"},
              {"C Header Files (*.h)", "h c asm inc txt *"},
              {"Assembly Files (*.asm)", "asm inc txt *"},
              {"Include Files (*.inc)", "inc c h asm txt *"},
              {"Library Files (*.lib, *.o)", "lib o obj c h asm inc txt *"},
              {"Library Files (*.lpp, *.p1)", "lpp p1 obj c h asm inc txt *"},
              {"Object Files (*.o)", "o obj c h asm inc txt *"},
              {"P1 Files (*.p1)", "p1 obj c h asm inc txt *"},
              {"Text Files (*.txt)", "txt *"},
              {"LCD Files (*.lcd)", "lcd *"},
              {"Other Files (*.*)", "*"}};

QString FiltersOfGroup(const QString &group, bool isAssembler) {
    QString extensions = isAssembler ? "asm inc txt lcd *" : "c h asm inc txt lcd *";
    for (const auto &row : Groups)
        if (group == row.Group) extensions = row.Extensions;
    QStringList filters;
    for (const QString &extension : extensions.split(' '))
        for (const auto &row : Filters)
            if (extension == row.Extension) filters << row.Filter;
    return filters.join(";;");
}
