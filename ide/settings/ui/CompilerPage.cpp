// Part of TForm_ProjectSettingsWindowKelpA: the page "Compiler".

#include "ide/settings/ui/ProjectSettingsWindowKelpA.h"

#include "ide/project/ProjectManager.h"
#include "platform/Numbers.h"
#include "platform/controls/StringGrid.h"

#include <QGroupBox>
#include <QHeaderView>
#include <QVBoxLayout>

// Shows one section of the options file in a table. The user can edit the values in the second column.
static void FillGrid(TStringGrid &grid, const char *section, const TCompilerOptions &options) {
    static const std::pair<QString, const char *> names[] = {
        {"File_Tll", "Tll File"}, {"File_Inc", "Inc File"}, {"Parmmeter", "Parameter"}};
    grid.setRowCount(0);
    for (const TCompilerOptions::TOption &option : TCompilerOptions::All()) {
        if (QString(option.Section) != section) continue;
        const int row = grid.rowCount();
        grid.insertRow(row);
        QString name = option.Key;
        for (const auto &[key, shown] : names)
            if (name == key) name = shown;
        grid.SetCell(row, 0, name).setFlags(Qt::ItemIsEnabled);
        grid.SetCell(row, 1, option.Text ? options.*option.Text : QString::number(options.*option.Number));
    }
    grid.resizeColumnToContents(0);
}

static void ReadGrid(const TStringGrid &grid, const char *section, TCompilerOptions &options) {
    int row = 0;
    for (const TCompilerOptions::TOption &option : TCompilerOptions::All()) {
        if (QString(option.Section) != section) continue;
        const QString value = grid.Cell(row++, 1);
        if (option.Text)
            options.*option.Text = value;
        else
            options.*option.Number = ReadNumber(value.trimmed()).value_or(0);
    }
}

void TForm_ProjectSettingsWindowKelpA::CreateCompilerPage() {
    TabSheet_Compiler = new QWidget;
    auto *rows = new QVBoxLayout(TabSheet_Compiler);
    for (const auto &[grid, title, stretch] :
         {std::tuple(&ICC_Option, "ICC", 2), std::tuple(&IAS_Option, "IAS", 2),
          std::tuple(&ILINK_Option, "ILINK", 5)}) {
        *grid = new TStringGrid;
        (*grid)->setAccessibleName(title);
        (*grid)->setColumnCount(2);
        (*grid)->horizontalHeader()->hide();
        (*grid)->horizontalHeader()->setSectionResizeMode(1, QHeaderView::Stretch);
        (*grid)->verticalHeader()->hide();
        auto *group = new QGroupBox(title);
        (new QVBoxLayout(group))->addWidget(*grid);
        rows->addWidget(group, stretch);
    }
}

void TForm_ProjectSettingsWindowKelpA::ShowCompilerOptions(const TCompilerOptions &options) {
    TCompilerOptions shown = options;
    shown.MCUType = m_Context.Project->m_ChipType;
    FillGrid(*ICC_Option, "ICC", shown);
    FillGrid(*IAS_Option, "IAS", shown);
    FillGrid(*ILINK_Option, "CML", shown);
}

void TForm_ProjectSettingsWindowKelpA::StoreCompilerOptions() {
    ReadGrid(*ICC_Option, "ICC", *m_Context.Options);
    ReadGrid(*IAS_Option, "IAS", *m_Context.Options);
    ReadGrid(*ILINK_Option, "CML", *m_Context.Options);
}
