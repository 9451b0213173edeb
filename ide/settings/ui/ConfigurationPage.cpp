// Part of TForm_ProjectSettingsWindowKelpA: the page with the fields of the configuration word.

#include "ide/settings/ui/ProjectSettingsWindowKelpA.h"

#include "ide/chip/UiProcess.h"
#include "ide/texts/Multilanguage.h"
#include "platform/Numbers.h"
#include "platform/controls/StringGrid.h"

#include <QComboBox>
#include <QEnterEvent>
#include <QHeaderView>
#include <QLabel>
#include <QRadioButton>
#include <QTabBar>
#include <QTabWidget>
#include <QVBoxLayout>

namespace {

// A combo box that calls "onEnter" when the mouse or the keyboard focus enters it.
class TOptionBox : public QComboBox {
public:
    explicit TOptionBox(std::function<void()> onEnter) : m_OnEnter(std::move(onEnter)) {
        setFocusPolicy(Qt::StrongFocus);
        setFrame(false);
    }

protected:
    void enterEvent(QEnterEvent *) override { m_OnEnter(); }
    void focusInEvent(QFocusEvent *event) override {
        QComboBox::focusInEvent(event);
        m_OnEnter();
    }

private:
    std::function<void()> m_OnEnter;
};

QString Text(int entry) { return GetLangProjectSettingsDialog(g_iLanguage, entry); }

enum TColumn { NameColumn, DescriptionColumn, ValueColumn, HexColumn, BitsColumn };

} // namespace

void TForm_ProjectSettingsWindowKelpA::CreateConfigurationPage() {
    TabSheet_Config = new QWidget;
    ConfigGrid = new TStringGrid;
    Label_ConfigValue = new QLabel;
    Label_STKL_XCK = new QLabel;
    Lab_ItemDes = new QLabel;

    ConfigGrid->setColumnCount(5);
    ConfigGrid->setEditTriggers(QAbstractItemView::NoEditTriggers);
    ConfigGrid->setSelectionMode(QAbstractItemView::NoSelection);
    ConfigGrid->setFocusPolicy(Qt::NoFocus); // the combo boxes in the table get the keyboard focus
    ConfigGrid->setTabKeyNavigation(false);
    ConfigGrid->setMouseTracking(true);
    ConfigGrid->verticalHeader()->hide();
    ConfigGrid->verticalHeader()->setMinimumSectionSize(26);
    ConfigGrid->horizontalHeader()->setSectionResizeMode(DescriptionColumn, QHeaderView::Stretch);
    ConfigGrid->horizontalHeader()->setDefaultAlignment(Qt::AlignLeft | Qt::AlignVCenter);
    Lab_ItemDes->setWordWrap(true);
    Lab_ItemDes->setAlignment(Qt::AlignTop);
    Lab_ItemDes->setForegroundRole(QPalette::Link); // shows the text in blue
    Lab_ItemDes->setFixedHeight(4 * Lab_ItemDes->fontMetrics().lineSpacing());

    auto *values = new QHBoxLayout;
    values->addWidget(Label_ConfigValue);
    values->addSpacing(40);
    values->addWidget(Label_STKL_XCK);
    values->addStretch();
    auto *rows = new QVBoxLayout(TabSheet_Config);
    rows->addWidget(ConfigGrid);
    rows->addLayout(values);
    rows->addWidget(Lab_ItemDes);

    connect(ConfigGrid->horizontalHeader(), &QHeaderView::sectionResized, ConfigGrid,
            &QTableView::resizeRowsToContents, Qt::QueuedConnection); // wrapped descriptions need more lines
    connect(ConfigGrid, &TStringGrid::cellEntered, this, &TForm_ProjectSettingsWindowKelpA::ShowDescription);
}

QComboBox *TForm_ProjectSettingsWindowKelpA::ComboBox_Selection(int field) const {
    return static_cast<QComboBox *>(ConfigGrid->cellWidget(field, ValueColumn));
}

// Returns true if the user cannot change this field. The only such field is the seventh one of the Corvo18.
static bool IsFixed(const QString &mappedChip, int field) {
    return mappedChip.compare("Corvo18", Qt::CaseInsensitive) == 0 && field == 6;
}

void TForm_ProjectSettingsWindowKelpA::CreateConfigRows() {
    const std::vector<_CfgNode> &fields = m_Word.Fields();
    m_DescribedField = 0;
    QWidget *last = PageControl_ProjectSetting->tabBar(); // Tab should reach the table before the buttons
    ConfigGrid->setRowCount(0);
    ConfigGrid->setRowCount(int(fields.size()));
    for (int i = 0; i < int(fields.size()); ++i) {
        const _CfgNode &field = fields[i];
        ConfigGrid->SetCell(i, NameColumn, field.Name);
        ConfigGrid->SetCell(i, DescriptionColumn, field.Note);
        ConfigGrid->SetCell(i, BitsColumn, QString("%1/%2").arg(field.StartBit).arg(field.BitCount));
        if (IsFixed(m_Word.MappedChip(), i)) continue;
        auto *choice = new TOptionBox([this, i] { ShowDescription(i); });
        for (const _CfgOption &option : field.Options)
            choice->addItem(option.Text);
        connect(choice, &QComboBox::activated, this,
                [this, i](int option) { ShowMessagesAndRefresh(m_Word.Choose(i, option)); });
        ConfigGrid->setCellWidget(i, ValueColumn, choice);
        // Screen readers can only get the name of a combo box from a label, so add a hidden label.
        auto *name = new QLabel(field.Name, choice->parentWidget());
        name->hide();
        name->setBuddy(choice);
        connect(choice, &QObject::destroyed, name, &QObject::deleteLater);
        setTabOrder(last, choice);
        last = choice;
    }
}

void TForm_ProjectSettingsWindowKelpA::RefreshConfigGrid() {
    ConfigGrid->setAccessibleName(Text(1));
    ConfigGrid->setHorizontalHeaderLabels({Text(2), Text(6), Text(7), "Hex", Text(4) + "/" + Text(5)});
    for (int i = 0; i < ConfigGrid->rowCount(); ++i) {
        const _CfgNode &field = m_Word.Fields()[i];
        const int value = field.ValueIn(m_Word.ConfigValue);
        const _CfgOption *option = field.OptionOf(value);
        ConfigGrid->SetCell(i, HexColumn, "0x" + HexText(value, 2));
        if (QComboBox *choice = ComboBox_Selection(i))
            choice->setCurrentIndex(option ? int(option - field.Options.data()) : -1);
        else
            ConfigGrid->SetCell(i, ValueColumn, option ? option->Text : QString());
    }
    for (const int column : {NameColumn, ValueColumn, HexColumn, BitsColumn})
        ConfigGrid->resizeColumnToContents(column);
    Label_ConfigValue->setText(Text(8) + " 0x" + m_Word.ValueText());
    Label_STKL_XCK->setText("SYS[15:14] : 0x" + m_Word.SystemBitsText());
    (m_Word.SupplyVoltage == sv5V ? RadioButton_5V : RadioButton_3V)->setChecked(true);
    if (!m_Word.Fields().empty()) ShowDescription(m_DescribedField);
}

void TForm_ProjectSettingsWindowKelpA::ShowMessagesAndRefresh(const QStringList &messages) {
    RefreshConfigGrid();
    for (const QString &message : messages)
        ShowMessageBox(m_Context.Ui->ApTitle, message);
}

void TForm_ProjectSettingsWindowKelpA::ShowDescription(int field) {
    m_DescribedField = field;
    const _CfgNode &row = m_Word.Fields()[field];
    const int value = row.ValueIn(m_Word.ConfigValue);
    const _CfgOption *option = row.OptionOf(value);
    Lab_ItemDes->setText(Text(2) + ": " + row.Name + "\n" + row.Note + "\n" + Text(7) + ": " +
                         (option ? option->Text : QString()) + "    [0x" + HexText(value, 2) + "]");
}
