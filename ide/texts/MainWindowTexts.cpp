#include "ide/texts/LanguageTable.h"
#include "ide/texts/Multilanguage.h"

#include <QRegularExpression>

quint32 g_iLanguage = 0;

// clang-format off

static const TLanguageText PanelCaption[] = {
    {"Project", "项目", "專案"},
    {"Function", "函数", "函式"},
    {"Memory", "存储器", "記憶體"},
    {"Registers", "寄存器", "暫存器"},
    {"Output", "输出", "輸出"},
    {"Search Result", "搜索结果", "搜尋結果"},
    {"Watch", "监视", "監看"},
    {"ICE Status Stack", "ICE 状态与堆栈", "ICE 狀態與堆疊"},
    {"Program Memory", "程序存储器", "程式記憶體"},
    {"C Variables", "C 变量", "C 變數"},
    {"ASM F_Plane Bank0", "ASM F_Plane Bank0", "ASM F_Plane Bank0"}, // index 10
    {"ASM F_Plane Bank1", "ASM F_Plane Bank1", "ASM F_Plane Bank1"},
    {"ASM R_Plane", "ASM R_Plane", "ASM R_Plane"},
    {"ASM F_Plane Bank2", "ASM F_Plane Bank2", "ASM F_Plane Bank2"},
    {"ASM F_Plane Bank3", "ASM F_Plane Bank3", "ASM F_Plane Bank3"},
    {"Memory1", "存储器 1", "記憶體 1"},
    {"Memory2", "存储器 2", "記憶體 2"},
};

static const TLanguageText FileMenu[] = {
    {"&File", "文件(&F)", "檔案(&F)"},
    {"&New", "新建(&N)", "新增(&N)"},
    {"&File", "文件(&F)", "檔案(&F)"},
    {"&Library", "库(&L)", "函式庫(&L)"},
    {"&Project", "项目(&P)", "專案(&P)"},
    {"&Open", "打开(&O)", "開啟(&O)"},
    {"&File", "文件(&F)", "檔案(&F)"},
    {"&Library", "库(&L)", "函式庫(&L)"},
    {"&Project", "项目(&P)", "專案(&P)"},
    {"S&ave", "保存(&A)", "儲存(&A)"},
    {"Sa&ve As", "另存为(&V)", "另存新檔(&V)"}, // index 10
    {"Sav&e Project", "保存项目(&E)", "儲存專案(&E)"},
    {"Save &Project As", "项目另存为(&P)", "另存專案(&P)"},
    {"&Save All", "全部保存(&S)", "全部儲存(&S)"},
    {"&Close", "关闭(&C)", "關閉(&C)"},
    {"C&lose All", "全部关闭(&L)", "全部關閉(&L)"},
    {"Pa&ge Setup", "页面设置(&G)", "版面設定(&G)"},
    {"P&rint", "打印(&R)", "列印(&R)"},
    {"Recen&t File", "最近的文件(&T)", "最近的檔案(&T)"},
    {"Recent Pro&ject", "最近的项目(&J)", "最近的專案(&J)"},
    {"E&xit", "退出(&X)", "結束(&X)"}, // index 20
};

static const TLanguageText EditMenu[] = {
    {"&Edit", "编辑(&E)", "編輯(&E)"},
    {"&Undo", "撤销(&U)", "復原(&U)"},
    {"&Redo", "重做(&R)", "取消復原(&R)"},
    {"Undo All", "全部撤销", "全部復原"},
    {"Redo All", "全部重做", "全部取消復原"},
    {"&Copy", "复制(&C)", "複製(&C)"},
    {"Cu&t", "剪切(&T)", "剪下(&T)"},
    {"&Paste", "粘贴(&P)", "貼上(&P)"},
    {"&Delete", "删除(&D)", "刪除(&D)"},
    {"&Select All", "全选(&S)", "全選(&S)"},
    {"&Find", "查找(&F)", "尋找(&F)"}, // index 10
    {"F&ind Previous", "查找上一个(&I)", "尋找上一個(&I)"},
    {"Fi&nd Next", "查找下一个(&N)", "尋找下一個(&N)"},
    {"Find in Pr&oject", "在项目中查找(&O)", "在專案中尋找(&O)"},
    {"Find &and Replace", "查找和替换(&A)", "尋找及取代(&A)"},
    {"&Go to", "转到(&G)", "移至(&G)"},
};

static const TLanguageText ViewMenu[] = {
    {"&View", "视图(&V)", "檢視(&V)"},
    {"&Project Manager", "项目管理器(&P)", "專案管理員(&P)"},
    {"&Function Viewer", "函数列表(&F)", "函式清單(&F)"},
    {"&Memory window", "存储器窗口(&M)", "記憶體視窗(&M)"},
    {"&Registers viewer", "寄存器(&R)", "暫存器(&R)"},
    {"&Watch", "监视(&W)", "監看(&W)"},
    {"&ICE Status Stack", "ICE 状态与堆栈(&I)", "ICE 狀態與堆疊(&I)"},
    {"Pr&ogram Memory", "程序存储器(&O)", "程式記憶體(&O)"},
    {"&C Variables", "C 变量(&C)", "C 變數(&C)"},
    {"&ASM F_Plane Bank0", "ASM F_Plane Bank0(&A)", "ASM F_Plane Bank0(&A)"},
    {"A&SM F_Plane Bank1", "ASM F_Plane Bank1(&S)", "ASM F_Plane Bank1(&S)"}, // index 10
    {"ASM R_P&lane", "ASM R_Plane(&L)", "ASM R_Plane(&L)"},
    {"O&utput", "输出(&U)", "輸出(&U)"},
    {"Fi&nd and Search Result", "搜索结果(&N)", "搜尋結果(&N)"},
    {"LC&D Editor", "LCD 编辑器(&D)", "LCD 編輯器(&D)"},
    {"&Toolbar", "工具栏(&T)", "工具列(&T)"},
    {"&File", "文件(&F)", "檔案(&F)"},
    {"&Edit", "编辑(&E)", "編輯(&E)"},
    {"&Build", "生成(&B)", "建置(&B)"},
    {"&Debug", "调试(&D)", "偵錯(&D)"},
};

static const TLanguageText ProjectMenu[] = {
    {"&Project", "项目(&P)", "專案(&P)"},
    {"&Add", "添加(&A)", "加入(&A)"},
    {"&New", "新文件(&N)", "新檔案(&N)"},
    {"&Exist Files", "现有文件(&E)", "現有檔案(&E)"},
    {"&Remove", "移除(&R)", "移除(&R)"},
    {"&Project Settings", "项目设置(&P)", "專案設定(&P)"},
};

static const TLanguageText BuildMenu[] = {
    {"&Build", "生成(&B)", "建置(&B)"},
    {"&Build", "生成(&B)", "建置(&B)"},
    {"&Rebuild", "重新生成(&R)", "重新建置(&R)"},
    {"B&uild and Download to ICE", "生成并下载到 ICE(&U)", "建置並下載至 ICE(&U)"},
    {"&Compile file", "编译文件(&C)", "編譯檔案(&C)"},
    {"C&onfiguration", "配置(&O)", "組態(&O)"},
    {"&Debug", "调试(&D)", "偵錯(&D)"},
    {"&Release", "发布(&R)", "發行(&R)"},
    {"&Make Library", "制作库(&M)", "製作函式庫(&M)"},
    {"Bu&ild and Debug Run", "生成并调试运行(&I)", "建置並偵錯執行(&I)"},
};

static const TLanguageText DebugMenu[] = {
    {"&Debug", "调试(&D)", "偵錯(&D)"},
    {"&Go", "运行(&G)", "執行(&G)"},
    {"&Free Run", "自由运行(&F)", "自由執行(&F)"},
    {"&Single Step", "单步(&S)", "單步執行(&S)"},
    {"&Auto Single Step", "自动单步(&A)", "自動單步執行(&A)"},
    {"&Pause", "暂停(&P)", "暫停(&P)"},
    {"S&tep Over", "单步跳过(&T)", "單步跳過(&T)"},
    {"A&uto Step Over", "自动单步跳过(&U)", "自動單步跳過(&U)"},
    {"St&ep Out", "单步跳出(&E)", "單步跳出(&E)"},
    {"&Run to Cursor", "运行到光标处(&R)", "執行至游標處(&R)"},
    {"Reset &ICE", "复位 ICE(&I)", "重置 ICE(&I)"}, // index 10
    {"I&nitialize ICE Board", "初始化 ICE 板(&N)", "初始化 ICE 板(&N)"},
    {"Insert / Re&move Break Point", "插入/移除断点(&M)", "插入/移除中斷點(&M)"},
    {"Rem&ove All Break Point", "移除所有断点(&O)", "移除所有中斷點(&O)"},
    {"ASM code Debug into Marco", "ASM 代码调试进入宏", "ASM 程式碼偵錯進入巨集"},
    {"&Debug with List File", "用列表文件调试(&D)", "以列表檔偵錯(&D)"},
    {"D&ebug with Source File", "用源文件调试(&E)", "以原始檔偵錯(&E)"},
};

static const TLanguageText ToolsMenu[] = {
    {"&Tools", "工具(&T)", "工具(&T)"},
    {"&Language", "语言(&L)", "語言(&L)"},
    {"&English", "英文(&E)", "英文(&E)"},
    {"&Simplified Chinese", "简体中文(&S)", "簡體中文(&S)"},
    {"&Traditional Chinese", "繁体中文(&T)", "繁體中文(&T)"},
    {"&QTP Creater", "QTP 生成器(&Q)", "QTP 產生器(&Q)"},
    {"L&CD Editor", "LCD 编辑器(&C)", "LCD 編輯器(&C)"},
    {"&Options", "选项(&O)", "選項(&O)"},
    {"C&orvo94 Convert To Corvo95", "Corvo94 转换为 Corvo95(&O)", "Corvo94 轉換為 Corvo95(&O)"},
    {"Corvo95 Convert To Corvo96", "Corvo95 转换为 Corvo96", "Corvo95 轉換為 Corvo96"},
    {"Corvo67  Convert To Corvo68", "Corvo67 转换为 Corvo68", "Corvo67 轉換為 Corvo68"}, // index 10
    {"Corvo75  Convert To Corvo76", "Corvo75 转换为 Corvo76", "Corvo75 轉換為 Corvo76"},
    {"&Package Request Form", "封装申请表(&P)", "封裝申請表(&P)"},
    {"Package Request Form (Hex)", "封装申请表 (Hex)", "封裝申請表 (Hex)"},
    {"Corvo03  Convert To Corvo04", "Corvo03 转换为 Corvo04", "Corvo03 轉換為 Corvo04"},
    {"Corvo95 Convert To Corvo98", "Corvo95 转换为 Corvo98", "Corvo95 轉換為 Corvo98"},
};

static const TLanguageText WindowMenu[] = {
    {"&Window", "窗口(&W)", "視窗(&W)"},
};

static const TLanguageText HelpMenu[] = {
    {"&Help", "帮助(&H)", "說明(&H)"},
    {"&IDE User Manual", "IDE 用户手册(&I)", "IDE 使用手冊(&I)"},
    {"&C Compiler User Manual", "C 编译器用户手册(&C)", "C 編譯器使用手冊(&C)"},
    {"A&ssembler User Manual", "汇编器用户手册(&S)", "組譯器使用手冊(&S)"},
    {"&About", "关于(&A)", "關於(&A)"},
    {"&Update / New Version Check", "更新/检查新版本(&U)", "更新/檢查新版本(&U)"},
};

static const TLanguageText FileToolbarHint[] = {
    {"File", "文件", "檔案"},
    {"New", "新建", "新增"},
    {"New File", "新建文件", "新增檔案"},
    {"New Library", "新建库", "新增函式庫"},
    {"New Project", "新建项目", "新增專案"},
    {"Open", "打开", "開啟"},
    {"Open File", "打开文件", "開啟檔案"},
    {"Open Library", "打开库", "開啟函式庫"},
    {"Open Project", "打开项目", "開啟專案"},
    {"Save", "保存", "儲存"},
    {"Save As", "另存为", "另存新檔"}, // index 10
    {"Save Project", "保存项目", "儲存專案"},
    {"Save Project As", "项目另存为", "另存專案"},
    {"Save All", "全部保存", "全部儲存"},
    {"Close", "关闭", "關閉"},
    {"Close All", "全部关闭", "全部關閉"},
    {"Page Setup", "页面设置", "版面設定"},
    {"Print", "打印", "列印"},
    {"Recent File", "最近的文件", "最近的檔案"},
    {"Recent Project", "最近的项目", "最近的專案"},
    {"Exit", "退出", "結束"}, // index 20
};

static const TLanguageText PopupMenu[] = {
    {"Close", "关闭(&C)", "關閉(&C)"},
    {"Close All Opened Page", "关闭所有打开的页面(&A)", "關閉所有開啟的頁面(&A)"},
    {"Undo", "撤销(&U)", "復原(&U)"},
    {"Redo", "重做(&R)", "取消復原(&R)"},
    {"Copy", "复制(&C)", "複製(&C)"},
    {"Cut", "剪切(&T)", "剪下(&T)"},
    {"Paste", "粘贴(&P)", "貼上(&P)"},
    {"Delete", "删除(&D)", "刪除(&D)"},
    {"Select All", "全选(&S)", "全選(&S)"},
    {"Set Bookmarks", "设置书签(&B)", "設定書籤(&B)"},
    {"Clear Bookmarks", "清除书签", "清除書籤"}, // index 10
    {"Goto Bookmarks", "转到书签(&G)", "移至書籤(&G)"},
    {"Add Exist File", "添加现有文件(&A)", "加入現有檔案(&A)"},
    {"Remove", "移除(&R)", "移除(&R)"},
    {"Project Settings", "项目设置(&P)", "專案設定(&P)"},
    {"Set Main File", "设为主文件(&M)", "設為主檔案(&M)"},
    {"Binary", "二进制(&B)", "二進位(&B)"},
    {"Hexadecimal", "十六进制(&H)", "十六進位(&H)"},
    {"Value", "数值(&V)", "數值(&V)"},
};

// clang-format on

QString GetLangPanelCaption(quint32 language, int index) { return TextOf(PanelCaption, language, index); }
QString GetLangFileMenu(quint32 language, int index) { return TextOf(FileMenu, language, index); }
QString GetLangEditMenu(quint32 language, int index) { return TextOf(EditMenu, language, index); }
QString GetLangViewMenu(quint32 language, int index) { return TextOf(ViewMenu, language, index); }
QString GetLangProjectMenu(quint32 language, int index) { return TextOf(ProjectMenu, language, index); }
QString GetLangBuildMenu(quint32 language, int index) { return TextOf(BuildMenu, language, index); }
QString GetLangDebugMenu(quint32 language, int index) { return TextOf(DebugMenu, language, index); }
QString GetLangToolsMenu(quint32 language, int index) { return TextOf(ToolsMenu, language, index); }
QString GetLangWindowMenu(quint32 language, int index) { return TextOf(WindowMenu, language, index); }
QString GetLangHelpMenu(quint32 language, int index) { return TextOf(HelpMenu, language, index); }
QString GetLangPopupMenu(quint32 language, int index) { return TextOf(PopupMenu, language, index); }

// Removes the accelerator from the text of a menu item: "Cu&t" becomes "Cut", "剪切(&T)" becomes "剪切".
static QString Plain(QString menuText) {
    static const QRegularExpression accelerator(R"(\(&.\)|&)");
    return menuText.remove(accelerator);
}

// The hints for the File menu have their own table, because some menu items would be too short as hints:
// "File" in the menu "New" has the hint "New File".
QString GetLangFileToolbarHint(quint32 language, int index) {
    return TextOf(FileToolbarHint, language, index);
}
QString GetLangEditToolbarHint(quint32 language, int index) {
    return Plain(GetLangEditMenu(language, index));
}
QString GetLangProjectToolbarHint(quint32 language, int index) {
    return Plain(GetLangProjectMenu(language, index));
}
QString GetLangBuildToolbarHint(quint32 language, int index) {
    return Plain(GetLangBuildMenu(language, index));
}
QString GetLangDebugToolbarHint(quint32 language, int index) {
    return Plain(GetLangDebugMenu(language, index));
}
