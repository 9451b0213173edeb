#include "ide/shell/ui/MainWindowControls.h"

#include "ide/editor/OutputLocation.h"
#include "ide/shell/IdeSettings.h"
#include "ide/texts/Multilanguage.h"
#include "platform/Paths.h"
#include "platform/controls/PlainToolTip.h"
#include "platform/controls/StringGrid.h"
#include "platform/controls/SynCompletionProposal.h"
#include "platform/controls/SynCppSyn.h"
#include "platform/controls/SynEdit.h"
#include "platform/controls/SynGeneralSyn.h"
#include "platform/controls/Timer.h"
#include "platform/controls/ValueListEditor.h"
#include "platform/controls/VirtualStringTree.h"
#include "platform/controls/WindowDialogs.h"

#include <QProxyStyle>
#include <QScrollBar>
#include <QSplitter>
#include <QStyledItemDelegate>
#include <QVBoxLayout>

using C = TMainWindowControls;

#define ITEM(name) &C::name, #name

// A page of a dockable panel. Its title is entry Index of GetLangPanelCaption(), or FixedText if Index is -1.
struct TPageRow {
    QWidget *C::*Page;
    const char *Name;
    int Index = -1;
    const char *FixedText = "";
};

static const struct {
    QDockWidget *C::*Panel;
    const char *Name, *Caption;
    QTabWidget *C::*Pages;
    const char *PagesName;
    Qt::DockWidgetArea Home;
    std::vector<TPageRow> Rows;
} Panels[] = {
    {ITEM(Panel_PFM),
     "Project manager, Function and Memory",
     ITEM(PageControl_PFM),
     Qt::LeftDockWidgetArea,
     {{ITEM(TabSheet_Project), 0},
      {ITEM(TabSheet_Functions), 1},
      {ITEM(TabSheet_Memory), 2},
      {ITEM(TabSheet_Memory1), 15},
      {ITEM(TabSheet_Memory2), 16}}},
    {ITEM(Panel_Registers),
     "Registers",
     ITEM(PageControl_Registers),
     Qt::RightDockWidgetArea,
     {{ITEM(TabSheet_Registers_F1), -1, "F-Plane--bank0"},
      {ITEM(TabSheet_Registers_R), -1, "R-Plane"},
      {ITEM(TabSheet_Registers_F2), -1, "F-Plane 2--bank1"},
      {ITEM(TabSheet_Registers_F3), -1, "F-Plane 3--bank2"},
      {ITEM(TabSheet_Registers_F4), -1, "F-Plane 4--bank3"}}},
    {ITEM(Panel_OS),
     "Output and Search Result",
     ITEM(PageControl_OS),
     Qt::BottomDockWidgetArea,
     {{ITEM(TabSheet_Output), 4}, {ITEM(TabSheet_SearchResult), 5}}},
    {ITEM(Panel_CVAV),
     "C Variables, ASM Variables",
     ITEM(PageControl_CVAV),
     Qt::BottomDockWidgetArea,
     {{ITEM(TabSheet_CVariables), 9},
      {ITEM(TabSheet_ASM_F_Plane1), 10},
      {ITEM(TabSheet_ASM_F_Plane2), 11},
      {ITEM(TabSheet_ASM_R_Plane), 12},
      {ITEM(TabSheet_ASM_F_Plane3), 13},
      {ITEM(TabSheet_ASM_F_Plane4), 14}}},
    {ITEM(Panel_WIP),
     "Watch, ICE Status Stack and Program Memory",
     ITEM(PageControl_WIP),
     Qt::BottomDockWidgetArea,
     {{ITEM(TabSheet_Watch), 6}, {ITEM(TabSheet_ICEStatusStack), 7}, {ITEM(TabSheet_ProgramMemory), 8}}},
};

static_assert(std::size(Panels) == std::size(TIdeSettings::Panels),
              "TIdeSettings must store the same panels");

// Puts the tabs of a panel close together, so that all of them fit into a small window.
class TPanelTabStyle : public QProxyStyle {
    int pixelMetric(PixelMetric metric, const QStyleOption *option, const QWidget *widget) const override {
        return metric == PM_TabBarTabHSpace ? 9 : QProxyStyle::pixelMetric(metric, option, widget);
    }
    // Uses the whole tab for its text. Some styles would cut off the text, because they reserve space next
    // to it.
    QRect subElementRect(SubElement element, const QStyleOption *option,
                         const QWidget *widget) const override {
        return element == SE_TabBarTabText ? option->rect
                                           : QProxyStyle::subElementRect(element, option, widget);
    }
};

// Creates a control that fills the page, and sets its object name.
template <class T> static void Fill(QWidget *page, T *&control, const char *name) {
    control = new T(page);
    control->setObjectName(name);
    auto *layout = new QVBoxLayout(page);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->addWidget(control);
}

TMainWindowControls::TMainWindowControls(QMainWindow &window) {
    CreateMenus(window);
    CreateToolBars(window);
    CreateEditor(window);
    CreatePanels(window);
    CreateTimers(window);
}

void TMainWindowControls::ShowOutputLine(const QString &line) {
    QListWidget &list = *ListBox_Output;
    list.addItem(line);
    list.setCurrentRow(list.count() - 1);
    list.horizontalScrollBar()->setValue(0); // scrolls to the start of the line
}

void TMainWindowControls::StopStepTimers() {
    for (TTimer *timer : {Timer_AutoSingleStep, Timer_AutoStepOver, Timer_SearchSourceCode})
        timer->SetEnabled(false);
}

void TMainWindowControls::CreatePanels(QMainWindow &window) {
    // Panels can be placed next to each other, but not in tabs, because they contain tabs themselves.
    window.setDockOptions(QMainWindow::AnimatedDocks | QMainWindow::AllowNestedDocks);
    window.setCorner(Qt::BottomLeftCorner, Qt::LeftDockWidgetArea);
    window.setCorner(Qt::BottomRightCorner, Qt::RightDockWidgetArea);
    auto *tabStyle = new TPanelTabStyle;
    tabStyle->setParent(&window);
    for (const auto &row : Panels) {
        auto *panel = this->*row.Panel = new QDockWidget(row.Caption, &window);
        panel->setObjectName(row.Name);
        auto *pages = this->*row.Pages = new QTabWidget(panel);
        pages->setObjectName(row.PagesName);
        pages->setTabPosition(QTabWidget::South);
        pages->setDocumentMode(true);
        pages->tabBar()->setStyle(tabStyle);
        QFont font = pages->tabBar()->font();
        font.setPointSizeF(font.pointSizeF() * 0.9);
        pages->tabBar()->setFont(font);
        for (const TPageRow &page : row.Rows) {
            this->*page.Page = new QWidget(pages);
            (this->*page.Page)->setObjectName(page.Name);
            pages->addTab(this->*page.Page, page.FixedText);
        }
        panel->setWidget(pages);
        window.addDockWidget(row.Home, panel);
    }
    PageControl_WIP->setCurrentWidget(TabSheet_ICEStatusStack);
    FillPanels();
}

// The memory grids, two on each page. The height of the page is divided in proportion to Share.
static const struct {
    QWidget *C::*Page;
    TStringGrid *C::*Grid;
    const char *Name, *Title;
    int Share;
} MemoryGrids[] = {
    {&C::TabSheet_Memory, ITEM(StringGrid_F_Plane1), "F_Plane Bank0", 1},
    {&C::TabSheet_Memory, ITEM(StringGrid_F_Plane2), "F_Plane Bank1", 1},
    {&C::TabSheet_Memory1, ITEM(StringGrid_F_Plane3), "F_Plane Bank2", 1},
    {&C::TabSheet_Memory1, ITEM(StringGrid_F_Plane4), "F_Plane Bank3", 1},
    {&C::TabSheet_Memory2, ITEM(StringGrid_R_Plane), "R_Plane", 2},
    {&C::TabSheet_Memory2, ITEM(StringGrid_EEPROM), "EEPROM", 1},
};

static const struct {
    QWidget *C::*Page;
    TVirtualStringTree *C::*Tree;
    const char *Name;
} Trees[] = {
    {&C::TabSheet_Registers_F1, ITEM(VirtualStringTree_Registers_F0)},
    {&C::TabSheet_Registers_F2, ITEM(VirtualStringTree_Registers_F1)},
    {&C::TabSheet_Registers_F3, ITEM(VirtualStringTree_Registers_F2)},
    {&C::TabSheet_Registers_F4, ITEM(VirtualStringTree_Registers_F3)},
    {&C::TabSheet_Registers_R, ITEM(VirtualStringTree_Registers_R)},
    {&C::TabSheet_CVariables, ITEM(VirtualStringTree_C_Variables)},
    {&C::TabSheet_ASM_F_Plane1, ITEM(VirtualStringTree_ASM_F_Plane1)},
    {&C::TabSheet_ASM_F_Plane2, ITEM(VirtualStringTree_ASM_F_Plane2)},
    {&C::TabSheet_ASM_F_Plane3, ITEM(VirtualStringTree_ASM_F_Plane3)},
    {&C::TabSheet_ASM_F_Plane4, ITEM(VirtualStringTree_ASM_F_Plane4)},
    {&C::TabSheet_ASM_R_Plane, ITEM(VirtualStringTree_ASM_R_Plane)},
};

static QSplitter *SplitterOf(QWidget *page, Qt::Orientation orientation) {
    auto *splitter = page->findChild<QSplitter *>();
    if (!splitter) {
        Fill(page, splitter, "");
        splitter->setOrientation(orientation);
        splitter->setChildrenCollapsible(false);
    }
    return splitter;
}

// Shortens lines that are wider than their list. A line such as "/home/me/main.c(3): Error" first loses the
// start of the folder, and then the end of the message.
class TOutputLineDelegate : public QStyledItemDelegate {
public:
    using QStyledItemDelegate::QStyledItemDelegate;
    void initStyleOption(QStyleOptionViewItem *option, const QModelIndex &index) const override {
        QStyledItemDelegate::initStyleOption(option, index);
        const auto location = LocationOfOutputLine(option->text);
        if (!location) return;
        const auto start = WithSlashes(option->text).indexOf(location->File);
        const auto size = FolderOf(location->File).size();
        const QString before = option->text.left(start);
        const QString folder = option->text.mid(start, size);
        const QString after = option->text.mid(start + size);
        const QFontMetrics &font = option->fontMetrics;
        const int margins = 2 * (1 + option->widget->style()->pixelMetric(QStyle::PM_FocusFrameHMargin));
        const int room = option->rect.width() - margins - font.horizontalAdvance(before + after);
        const int dots = font.horizontalAdvance(QChar(0x2026)) + 1; // the ellipsis is always shown
        option->text = before + font.elidedText(folder, Qt::ElideLeft, std::max(room, dots)) + after;
    }
    QSize sizeHint(const QStyleOptionViewItem &option, const QModelIndex &index) const override {
        return {0, QStyledItemDelegate::sizeHint(option, index).height()};
    }
};

void TMainWindowControls::FillPanels() {
    Fill(TabSheet_Project, TreeView_Project, "TreeView_Project");
    TreeView_Project->setHeaderHidden(true);
    Fill(TabSheet_Functions, ListBox_FunctionList, "ListBox_FunctionList");
    Fill(TabSheet_Output, ListBox_Output, "ListBox_Output");
    Fill(TabSheet_SearchResult, ListBox_SearchResult, "ListBox_SearchResult");
    Fill(TabSheet_Watch, Watch_list, "Watch_list");
    Fill(TabSheet_ProgramMemory, SynEdit_ProgramMemory, "SynEdit_ProgramMemory");
    SynEdit_ProgramMemory->setReadOnly(true);
    for (QListWidget *list : {ListBox_Output, ListBox_SearchResult})
        list->setItemDelegate(new TOutputLineDelegate(list));
    for (QListWidget *list : {ListBox_FunctionList, ListBox_Output, ListBox_SearchResult, Watch_list}) {
        list->setUniformItemSizes(true);
        list->setMouseTracking(true); // required for itemEntered()
        QObject::connect(list, &QListWidget::itemEntered,
                         [](QListWidgetItem *item) { item->setToolTip(PlainToolTip(item->text())); });
    }

    for (const auto &row : Trees) {
        Fill(this->*row.Page, this->*row.Tree, row.Name);
        (this->*row.Tree)->setIndentation(12);
    }

    for (const auto &row : MemoryGrids) {
        QSplitter *splitter = SplitterOf(this->*row.Page, Qt::Vertical);
        auto *panel = new QWidget(splitter);
        auto *layout = new QVBoxLayout(panel);
        layout->setContentsMargins(0, 2, 0, 0);
        layout->setSpacing(2);
        auto *title = new QLabel(row.Title, panel);
        title->setIndent(4);
        layout->addWidget(title);
        this->*row.Grid = new TStringGrid(panel);
        (this->*row.Grid)->setObjectName(row.Name);
        layout->addWidget(this->*row.Grid);
        (this->*row.Grid)->setAccessibleName(row.Title);
        splitter->setStretchFactor(splitter->count() - 1, row.Share);
    }

    QSplitter *status = SplitterOf(TabSheet_ICEStatusStack, Qt::Horizontal);
    ValueListEditor_ICE = new TValueListEditor(status);
    ValueListEditor_ICE->setObjectName("ValueListEditor_ICE");
    ValueListEditor_Stack = new TValueListEditor(status);
    ValueListEditor_Stack->setObjectName("ValueListEditor_Stack");
    ValueListEditor_ICE->SetTitles("ICE Register Status", "Value");
    ValueListEditor_Stack->SetTitles("Stack Level", "Address");
    ValueListEditor_ICE->setAccessibleName("ICE Register Status");
    ValueListEditor_Stack->setAccessibleName("Stack Level");
}

void TMainWindowControls::CreateEditor(QMainWindow &window) {
    Panel_Editor = new QWidget(&window);
    Panel_Editor->setObjectName("Panel_Editor");
    Fill(Panel_Editor, PageControl_Edit, "PageControl_Edit");
    PageControl_Edit->setDocumentMode(true);
    PageControl_Edit->setMovable(true);
    PageControl_Edit->tabBar()->setContextMenuPolicy(Qt::CustomContextMenu);

    StatusBar_Edit = new QStatusBar(Panel_Editor);
    StatusBar_Edit->setObjectName("StatusBar_Edit");
    StatusBar_Edit->setSizeGripEnabled(false);
    for (QLabel *&panel : StatusBar_Edit_Panels) {
        panel = new QLabel(StatusBar_Edit);
        panel->setFrameStyle(QFrame::StyledPanel | QFrame::Sunken);
        panel->setMinimumHeight(panel->fontMetrics().height() + 6); // empty panels must not be lower
        StatusBar_Edit->addWidget(panel, 1);
    }
    Panel_Editor->layout()->addWidget(StatusBar_Edit);
    Panel_Editor->layout()->setSpacing(0);
    window.setCentralWidget(Panel_Editor);

    SynGeneralSyn_mainWindow = new TSynGeneralSyn(&window);
    SynCppSyn_mainWindow = new TSynCppSyn(&window);
    SynCompletionProposal_ASM = new TSynCompletionProposal(&window);
    SynCompletionProposal_C = new TSynCompletionProposal(&window);
}

static const struct {
    TTimer *C::*Timer;
    const char *Name;
    int Interval;
    bool Enabled;
} Timers[] = {
    {ITEM(Timer_AutoSingleStep), 500, false},     {ITEM(Timer_AutoStepOver), 500, false},
    {ITEM(Timer_DebugStatusDisplay), 1000, true}, {ITEM(Timer_USBConnectionStatus), 2000, false},
    {ITEM(Timer_SearchSourceCode), 5000, false},  {ITEM(Timer_ReloadFile), 100, true},
    {ITEM(Timer_KillHint), 100, false},           {ITEM(Timer_WebCheck), 5000, false},
};

void TMainWindowControls::CreateTimers(QMainWindow &window) {
    for (const auto &row : Timers) {
        this->*row.Timer = new TTimer(&window, row.Interval, row.Enabled);
        (this->*row.Timer)->setObjectName(row.Name);
    }
}

void TMainWindowControls::SetControlTexts(unsigned language) {
    SetMenuTexts(language);
    for (const auto &panel : Panels) {
        QTabWidget *pages = this->*panel.Pages;
        QStringList names;
        for (const TPageRow &page : panel.Rows) {
            const int tab = pages->indexOf(this->*page.Page);
            if (page.Index >= 0) {
                names << GetLangPanelCaption(language, page.Index);
                pages->setTabText(tab, names.last());
            }
            (this->*page.Page)->layout()->itemAt(0)->widget()->setAccessibleName(pages->tabText(tab));
        }
        // The titles of the panels are not translated. If the language is not English, the title lists the
        // names of the panel's pages instead. The names of the register pages are not translated either, so
        // the Registers panel uses the text of its item in the View menu.
        if (names.isEmpty()) names << WithoutAccessKey(GetLangViewMenu(language, 4));
        (this->*panel.Panel)->setWindowTitle(language == 0 ? panel.Caption : names.join(", "));
    }
}
