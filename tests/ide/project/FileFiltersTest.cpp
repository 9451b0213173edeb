#include "ide/project/FileFilters.h"
#include "ide/project/ProjectManager.h"
#include "tests/Printers.h"

#include <QRegularExpression>

TEST(FileFilters, EachGroupOffersItsOwnFilesFirst) {
    QStringList titles{"Library Files (*.lpp, *.p1)"};
    for (const char *compiler : {"C", "PICC"}) {
        TProjectManager project;
        for (const TDataList *group : project.FileGroups())
            titles << group->m_Caption;
        project.m_Compiler = compiler;
        project.SetLibraryProject();
        titles << project.m_LibFiles.m_Caption;
    }
    for (const QString &title : titles) {
        const QString first =
            QRegularExpression("\\*\\.[^)]+").match(FiltersOfGroup(title, false)).captured();
        EXPECT_TRUE(title.contains(first)) << title.toStdString() << ": " << first.toStdString();
    }
    EXPECT_FALSE(FiltersOfGroup({}, true).contains("*.c)"));
}
