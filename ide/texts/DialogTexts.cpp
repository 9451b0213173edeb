#include "ide/texts/LanguageTable.h"
#include "ide/texts/Multilanguage.h"

// clang-format off

static const TLanguageText NewProjectDialog[] = {
    {"New Project", "新建项目", "新增專案"},
    {"Please Select A Project Type : ", "请选择项目类型：", "請選擇專案類型："},
    {"Assembly Language", "汇编语言", "組合語言"},
    {"C / Assembly Language", "C / 汇编语言", "C / 組合語言"},
    {"Project Name : ", "项目名称：", "專案名稱："},
    {"Project Location : ", "项目位置：", "專案位置："},
    {"Project Folder : ", "项目文件夹：", "專案資料夾："},
    {"Browse", "浏览", "瀏覽"},
    {"OK", "确定", "確定"},
    {"Cancel", "取消", "取消"},
    {"Create Project Folder", "创建项目文件夹", "建立專案資料夾"}, // index 10
    {"Insert Main Function", "插入主函数", "插入主函式"},
    {"File Name : ", "文件名：", "檔案名稱："},
    {"Insert Interrupt Function", "插入中断函数", "插入中斷函式"},
    {"Detail", "详细", "詳細"},
};

// The same window creates projects and libraries, so this table must have the same order as NewProjectDialog.
static const TLanguageText NewLibraryDialog[] = {
    {"New Library", "新建库", "新增函式庫"},
    {"Please Select A Library Type : ", "请选择库类型：", "請選擇函式庫類型："},
    {"Assembly Language", "汇编语言", "組合語言"},
    {"C / Assembly Language", "C / 汇编语言", "C / 組合語言"},
    {"Library Name : ", "库名称：", "函式庫名稱："},
    {"Library Location : ", "库位置：", "函式庫位置："},
    {"Library Folder : ", "库文件夹：", "函式庫資料夾："},
    {"Browse", "浏览", "瀏覽"},
    {"OK", "确定", "確定"},
    {"Cancel", "取消", "取消"},
    {"Create Library Folder", "创建库文件夹", "建立函式庫資料夾"}, // index 10
    {"Add an Empty File", "添加空文件", "加入空檔案"},
    {"File Name : ", "文件名：", "檔案名稱："},
    {"Insert Interrupt Function", "插入中断函数", "插入中斷函式"},
    {"Detail", "详细", "詳細"},
};

// Further texts of the window that creates projects and libraries. They are the same for both.
static const TLanguageText ChipChoice[] = {
    {"Description", "说明", "說明"},
    {"Search...", "搜索...", "搜尋..."},
    {"Gyra serial only support assembly language!", "Gyra 系列仅支持汇编语言！", "Gyra 系列僅支援組合語言！"},
    {"Invalid character for folder name! ", "文件夹名称含有无效字符！", "資料夾名稱含有無效字元！"},
    {"Chip series", "芯片系列", "晶片系列"}, // this text and the next one are only for screen readers
    {"Chips", "芯片", "晶片"},
};

static const TLanguageText InterruptDialog[] = {
    {"Interrupt Function", "中断函数", "中斷函式"},
    {"Define Interrupt Function Name :", "中断函数名称：", "中斷函式名稱："},
    {"Save / Restore Data Function ", "保存 / 恢复数据的函数 ", "儲存 / 還原資料的函式 "},
    {"OK", "确定", "確定"},
    {"Cancel", "取消", "取消"},
    {" Interrupt", " 中断", " 中斷"},  // appended to the name of the chip
    {"No Auto Saving Function.", "中断时芯片不会自动保存寄存器。", "中斷時晶片不會自動儲存暫存器。"},
    {"Auto Saving Function : ", "中断时芯片自动保存：", "中斷時晶片自動儲存："},
    {"Vector Address : ", "向量地址：", "向量位址："},
    {"Interrupt Priority : ", "中断优先级：", "中斷優先權："},
    {"ISR_SaveData will store\n(1) Working register\n(2) Status register\n(3) op1~op4", // index 10
     "ISR_SaveData 会保存：\n(1) 工作寄存器\n(2) 状态寄存器\n(3) op1~op4",
     "ISR_SaveData 會儲存：\n(1) 工作暫存器\n(2) 狀態暫存器\n(3) op1~op4"},
    {"ISR_SaveDate_5 will store\n(1) Working register\n(2) Status register\n(3) op1~op2",
     "ISR_SaveData_5 会保存：\n(1) 工作寄存器\n(2) 状态寄存器\n(3) op1~op2",
     "ISR_SaveData_5 會儲存：\n(1) 工作暫存器\n(2) 狀態暫存器\n(3) op1~op2"},
    {"Error", "错误", "錯誤"},
    {"Error !! No item had been selected.\n", "错误！没有选择任何中断。\n", "錯誤！沒有選取任何中斷。\n"},
};

static const TLanguageText FindDialog[] = {
    {"Find Text", "查找文本", "尋找文字"},
    {"Find", "查找", "尋找"},
    {"Text to Find : ", "查找内容：", "尋找目標："},
    {" Options ", " 选项 ", " 選項 "},
    {"Case Sensitive", "区分大小写", "大小寫須相符"},
    {"Match Whole Word", "全字匹配", "全字拼寫須相符"},
    {" Direction ", " 方向 ", " 方向 "},
    {"Forward", "向下", "向下"},
    {"Backward", "向上", "向上"},
    {" Scope ", " 范围 ", " 範圍 "},
    {"Golbal", "全文", "全文"}, // index 10
    {"Selected Text", "选定文本", "選取的文字"},
    {" Origin ", " 起点 ", " 起點 "},
    {"From Cursor", "从光标处", "從游標處"},
    {"Entire Scope", "整个范围", "整個範圍"},
    {"Find in Project", "在项目中查找", "在專案中尋找"},
    {" Where ", " 位置 ", " 位置 "},
    {"Files in Project", "项目中的文件", "專案中的檔案"},
    {"Opened Files", "已打开的文件", "已開啟的檔案"},
    {"OK", "确定", "確定"},
    {"Cancel", "取消", "取消"}, // index 20
};

static const TLanguageText FindReplaceDialog[] = {
    {"Find And Replace", "查找和替换", "尋找及取代"},
    {"Text to Find : ", "查找内容：", "尋找目標："},
    {"Text to Replace : ", "替换为：", "取代為："},
    {" Options ", " 选项 ", " 選項 "},
    {"Case Sensitive", "区分大小写", "大小寫須相符"},
    {"Match Whole Word", "全字匹配", "全字拼寫須相符"},
    {"Prompt on Replace", "替换时提示", "取代時提示"},
    {" Direction ", " 方向 ", " 方向 "},
    {"Forward", "向下", "向下"},
    {"Backward", "向上", "向上"},
    {" Scope ", " 范围 ", " 範圍 "}, // index 10
    {"Golbal", "全文", "全文"},
    {"Selected Text", "选定文本", "選取的文字"},
    {" Origin ", " 起点 ", " 起點 "},
    {"From Cursor", "从光标处", "從游標處"},
    {"Entire Scope", "整个范围", "整個範圍"},
    {"Find Next", "查找下一个", "尋找下一個"},
    {"Replace", "替换", "取代"},
    {"Replace All", "全部替换", "全部取代"},
    {"Cancel", "取消", "取消"},
};

static const TLanguageText GotoDialog[] = {
    {"Goto", "转到", "移至"},
    {"Line :", "行号：", "行號："},
    {"Go", "转到", "移至"},
    {"Cancel", "取消", "取消"},
};

static const TLanguageText RemoveFromProjectDialog[] = {
    {"Remove From Project", "从项目中移除", "從專案移除"},
    {"File Name", "文件名", "檔案名稱"},
    {"OK", "确定", "確定"},
    {"Cancel", "取消", "取消"},
};

static const TLanguageText OptionsDialog[] = {
    {"Options", "选项", "選項"},
    {"Editor Options", "编辑器选项", "編輯器選項"},
    {" Font Options ", " 字体选项 ", " 字型選項 "},
    {"Tab Stops :", "制表符宽度：", "定位點大小："},
    {"Editor Font :", "编辑器字体：", "編輯器字型："},
    {"Font Size :", "字体大小：", "字型大小："},
    {"Debug Options", "调试选项", "偵錯選項"},
    {"Timer : (ms)", "自动单步间隔 (ms)：", "自動單步間隔 (ms)："},
    {"OK", "确定", "確定"},
    {"Cancel", "取消", "取消"},
    {"Default", "默认", "預設"}, // index 10
    {"Other Options ", "其他选项 ", "其他選項 "},
    {"Auto open recent project when start IDE", "启动 IDE 时自动打开最近的项目", "啟動 IDE 時自動開啟最近的專案"},
    {"Code Completion", "代码补全", "程式碼自動完成"},
    {"Editor Keyword For ASM", "ASM 关键字", "ASM 關鍵字"},
    {"Fore Ground Color : ", "前景色：", "前景色："},
    {"Back Ground Color : ", "背景色：", "背景色："},
    {"Select", "选择", "選擇"},
    {"Select", "选择", "選擇"},
    {"Bold", "粗体", "粗體"},
    {"Italic", "斜体", "斜體"}, // index 20
    {"Underline", "下划线", "底線"},
    {"Strike Out", "删除线", "刪除線"},
    {"Editor Keyword For C", "C 关键字", "C 關鍵字"},
    {"Fore Ground Color : ", "前景色：", "前景色："},
    {"Back Ground Color : ", "背景色：", "背景色："},
    {"Select", "选择", "選擇"},
    {"Select", "选择", "選擇"},
    {"Bold", "粗体", "粗體"},
    {"Italic", "斜体", "斜體"},
    {"Underline", "下划线", "底線"}, // index 30
    {"Strike Out", "删除线", "刪除線"},
    {"Key Assignments", "快捷键", "快速鍵"},
    {"Menu: ", "菜单：", "功能表："},
    {"Item: ", "菜单项：", "項目："},
    {"Keystrokes: ", "按键：", "按鍵："},
    {"Assign New Key", "指定新快捷键", "指定新快速鍵"},
    {"Delete Assignment", "删除快捷键", "刪除快速鍵"},
};

static const TLanguageText AboutDialog[] = {
    {"About", "关于", "關於"},
};

// If the project's chip belongs to another family, such as "Brant", the window replaces "Corvo" in the title
// with the name of this family.
static const TLanguageText ProjectSettingsDialog[] = {
    {"Corvo Setting", "Corvo 设置", "Corvo 設定"},
    {"Configuration", "配置", "組態"},
    {"Name", "名称", "名稱"},
    {"Location", "位置", "位置"},
    {"Start Bit", "起始位", "起始位元"},
    {"Length", "长度", "長度"},
    {"Description", "说明", "說明"},
    {"Value", "值", "值"},
    {"Value :", "值 :", "值 :"},
    {"Directories", "文件夹", "資料夾"},
    {"Directories", "文件夹", "資料夾"}, // index 10
    {"Include Path:", "包含路径：", "Include 路徑："},
    {"Library Path:", "库路径：", "函式庫路徑："},
    {"EV Options", "EV 选项", "EV 選項"},
    {" Main Board Supply Voltage  ", " 主板供电电压  ", " 主板供電電壓  "},
    {"Calculate IRCF", "计算 IRCF", "計算 IRCF"},
    {"Best IRCF :", "最佳 IRCF :", "最佳 IRCF :"},
    {"Default", "默认", "預設"},
    {"OK", "确定", "確定"},
    {"Cancel", "取消", "取消"},
    {"Upgrade To Code", "更新到代码", "更新至程式碼"}, // index 20
};

// Further texts of the project settings window.
static const TLanguageText ProjectSettingsPages[] = {
    {"Project", "项目", "專案"},
    {"Build Tools", "生成工具", "建置工具"},
    {"IRCF Selection", "IRCF 选择", "IRCF 選擇"},
    {"Reserved Memory Size for STKPTR : ", "为 STKPTR 保留的存储器大小：", "為 STKPTR 保留的記憶體大小："},
    {"Show warning message when stack overflow/underflow", "堆栈上溢/下溢时显示警告", "堆疊溢位/反向溢位時顯示警告"},
    {"Data ROM Size Selection", "数据 ROM 大小", "資料 ROM 大小"},
    {"List of paths:", "路径列表：", "路徑清單："},
    {"Select Toolsuite :  ", "工具套件：", "工具套件："},
    {"Tool Location", "工具位置", "工具位置"},
    {"Browse ...", "浏览 ...", "瀏覽 ..."},
    {"Floating Point Types : ", "浮点类型：", "浮點數類型："}, // index 10
};

static const TLanguageText MakeLibraryDialog[] = {
    {"Link *.o to *.lib", "将 *.o 链接为 *.lib", "將 *.o 連結為 *.lib"},
    {"Library File Name: ", "库文件名：", "函式庫檔名："},
    {"Browse", "浏览", "瀏覽"},
    {"Library Content List: ", "库内容列表：", "函式庫內容清單："},
    {"Add", "添加", "加入"},
    {"Delete", "删除", "刪除"},
};

// Replaces the first text of MakeLibraryDialog if the project uses the external compiler PICC.
static const TLanguageText PiccMakeLibraryCaption[] = {
    {"Link *.obj to *.lib or *.p1 to lpp", "将 *.obj 链接为 *.lib 或将 *.p1 链接为 lpp", "將 *.obj 連結為 *.lib 或將 *.p1 連結為 lpp"},
};

static const TLanguageText SelectDataDialog[] = {
    {"Select Data dialog", "选择数据", "選擇資料"},
    {"Code Defined: ", "代码中已定义：", "程式碼中已定義："},
    {"Find", "查找", "尋找"},
    {"Add", "添加", "加入"},
    {"Add All", "全部添加", "全部加入"},
    {"Selected: ", "已选择：", "已選擇："},
    {"Remove", "移除", "移除"},
    {"Remove All", "全部移除", "全部移除"},
    {"Up", "上移", "上移"},
    {"Down", "下移", "下移"},
    {"OK", "确定", "確定"}, // index 10
    {"Cancel", "取消", "取消"},
};

// The texts of three small windows: the web update list (entries 0, 7 and 11), the download question (1 to 7)
// and the watch dialog (7 to 11).
static const TLanguageText SmallDialogs[] = {
    {"Web Update List", "网络更新列表", "網路更新清單"},
    {"Download File", "下载文件", "下載檔案"},
    {"Do you want to execute or save this file:", "要执行还是保存此文件？", "要執行還是儲存此檔案？"},
    {"Name : ", "名称：", "名稱："},
    {"Type : exe file", "类型：exe 文件", "類型：exe 檔案"},
    {"Execute", "执行", "執行"},
    {"Save As", "另存为", "另存新檔"},
    {"Cancel", "取消", "取消"},
    {"Watch", "监视", "監看"},
    {"Variable", "变量", "變數"},
    {"Value", "值", "值"}, // index 10
    {"OK", "确定", "確定"},
};

// An asterisk marks a required field.
static const TLanguageText PackageRequestForm[] = {
    {"Package Request Form", "封装申请表", "封裝申請表"},
    {"*IC Serial No: ", "*IC 型号：", "*IC 型號："},
    {"*Package Type: ", "*封装类型：", "*封裝類型："},
    {"*Program Name: ", "*程序名称：", "*程式名稱："},
    {"*Name: ", "*名称：", "*名稱："},
    {"*Contact Person: ", "*联系人：", "*聯絡人："},
    {"*Contact Number: ", "*联系电话：", "*聯絡電話："},
    {"*Write Amount: ", "*烧录数量：", "*燒錄數量："},
    {"*Check sum: ", "*校验和：", "*檢查和："},
    {"Application: ", "应用：", "應用："},
    {"*TTP", "*TTP", "*TTP"}, // index 10
    {"*System Config (Option): ", "*系统配置（选项）：", "*系統組態（選項）："},
    {"*Serial Number Programing: ", "*序列号烧录：", "*序號燒錄："},
    {"Yes", "是", "是"},
    {"No", "否", "否"},
    {"S/N Length (Hex): ", "序列号长度 (Hex)：", "序號長度 (Hex)："},
    {"S/N Start Address (Hex): ", "序列号起始地址 (Hex)：", "序號起始位址 (Hex)："},
    {"Start Serial NO (Hex): ", "起始序列号 (Hex)：", "起始序號 (Hex)："},
    {"S/N Amount (Hex): ", "序列号数量 (Hex)：", "序號數量 (Hex)："},
    {"Direction (MSB in): ", "方向（MSB 位于）：", "方向（MSB 位於）："},
    {"Low Byte", "低字节", "低位元組"}, // index 20
    {"High Byte", "高字节", "高位元組"},
    {"Default", "填入示例", "填入範例"},
    {"Create", "创建", "建立"},
    {"Close", "关闭", "關閉"},
    {"*Protection", "*保护", "*保護"},
    {" 1st time writing", " 第一次烧录", " 第一次燒錄"},
    {" 2nd time writing", " 第二次烧录", " 第二次燒錄"},
    {" Not protected", " 不保护", " 不保護"},
    {" Protected", " 保护", " 保護"},
    {"Customer Information", "客户信息", "客戶資訊"}, // index 30
    {"(Please input the voltage range)", "（请输入电压范围）", "（請輸入電壓範圍）"},
    {"* required field", "* 必填项", "* 必填欄位"},
};

// clang-format on

QString GetLangNewProjectDialog(quint32 language, int index) {
    return TextOf(NewProjectDialog, language, index);
}
QString GetLangNewLibraryDialog(quint32 language, int index) {
    return TextOf(NewLibraryDialog, language, index);
}
QString GetLangChipChoice(quint32 language, int index) { return TextOf(ChipChoice, language, index); }
QString GetLangInterruptDialog(quint32 language, int index) {
    return TextOf(InterruptDialog, language, index);
}
QString GetLangFindDialog(quint32 language, int index) { return TextOf(FindDialog, language, index); }
QString GetLangFindReplaceDialog(quint32 language, int index) {
    return TextOf(FindReplaceDialog, language, index);
}
QString GetLangGotoDialog(quint32 language, int index) { return TextOf(GotoDialog, language, index); }
QString GetLangRemoveFromProjectDialog(quint32 language, int index) {
    return TextOf(RemoveFromProjectDialog, language, index);
}
QString GetLangOptionsDialog(quint32 language, int index) { return TextOf(OptionsDialog, language, index); }
QString GetLangAboutDialog(quint32 language, int index) { return TextOf(AboutDialog, language, index); }
QString GetLangProjectSettingsDialog(quint32 language, int index) {
    return TextOf(ProjectSettingsDialog, language, index);
}
QString GetLangProjectSettingsPages(quint32 language, int index) {
    return TextOf(ProjectSettingsPages, language, index);
}
QString GetLangMakeLibraryDialog(quint32 language, int index, const QString &compiler) {
    if (index == 0 && compiler == "PICC") return TextOf(PiccMakeLibraryCaption, language, 0);
    return TextOf(MakeLibraryDialog, language, index);
}
QString GetLangSelectDataDialog(quint32 language, int index) {
    return TextOf(SelectDataDialog, language, index);
}
QString GetLangSmallDialogs(quint32 language, int index) { return TextOf(SmallDialogs, language, index); }
QString GetLangPackageRequestForm(quint32 language, int index) {
    return TextOf(PackageRequestForm, language, index);
}
