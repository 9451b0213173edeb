#include "ide/texts/LanguageTable.h"
#include "ide/texts/Multilanguage.h"

// clang-format off

static const TLanguageText Message[] = {
    {"None", "无", "無"},
    {"OK", "确定", "確定"},
    {"Cancel", "取消", "取消"},
    {"Yes", "是", "是"},
    {"No", "否", "否"},
    {"Abort", "中止", "中止"},
    {"Retry", "重试", "重試"},
    {"Ignore", "忽略", "忽略"},
    {"All", "全部", "全部"},
    {"No To All", "全部否", "全部皆否"},
    {"Yes To All", "全部是", "全部皆是"}, // index 10
    {"Notice", "提示", "提示"},
    {"Do You Want To Save Before You Close File?", "关闭文件前要保存吗？", "關閉檔案前要儲存嗎？"},
    {"Begin Of File", "已搜索到文件开头，没有更多匹配项。", "已搜尋到檔案開頭，沒有更多相符的項目。"},
    {"End Of File", "已搜索到文件末尾，没有更多匹配项。", "已搜尋到檔案結尾，沒有更多相符的項目。"},
    {"Are You Sure You Want To Replace '", "您确定要替换 '", "您確定你要取代 '"},
    {"Please Keyin A Number.", "请输入数字。", "請輸入數字。"},
    {"Can Not Load Project File.", "无法加载项目文件。", "無法載入專案檔。"},
    {"Can Not Add File While The Project Does Not Open.", "没有打开项目，无法添加文件。", "尚未開啟專案，無法加入檔案。"},
    {"Can Not Open File!", "无法打开文件！", "無法開啟檔案！"},
    {"Can Not Read Chip List Form File!", "无法从文件读取芯片列表！", "無法從檔案讀取晶片清單！"}, // index 20
    {"Please Select A Type Of Chip.", "请选择芯片型号。", "請選擇晶片型號。"},
    {"Project Name Is Empty!", "项目名称为空！", "專案名稱是空的！"},
    {"Project Location Is Not Assigned!", "未指定项目位置！", "尚未指定專案位置！"},
    {"Fail To Load Chip List File!", "加载芯片列表文件失败！", "載入晶片清單檔失敗！"},
    {"Select Directory", "选择文件夹", "選擇資料夾"},
    {"Can Not Create Directory", "无法创建文件夹", "無法建立資料夾"},
    {"Could Not Found Autorenew.Dll!", "找不到 Autorenew.Dll！", "找不到 Autorenew.Dll！"},
    {"Do You Want To Update This File?", "要重新加载此文件吗？", "要重新載入此檔案嗎？"},
    {"We Do Not Support This Serial Chips!", "不支持此系列芯片！", "不支援此系列晶片！"},
    {"We Do Not Support This Chip!", "不支持此芯片！", "不支援此晶片！"}, // index 30
    {"File Not Found!", "找不到文件！", "找不到檔案！"},
    {"Over Write Exist File?", "要覆盖现有文件吗？", "要覆寫現有檔案嗎？"},
    {"File Existed In Project!", "项目中已有此文件！", "專案中已有此檔案！"},
    {"Can not Find Help File!", "找不到帮助文件！", "找不到說明檔！"},
    {"Can Not Find Template.XML File!", "找不到 Template.XML 文件！", "找不到 Template.XML 檔案！"},
    {"Can Not Find Corresponding Header File!", "找不到对应的头文件！", "找不到對應的標頭檔！"},
    {"Can Not Find Corresponding ASM File!", "找不到对应的 ASM 文件！", "找不到對應的 ASM 檔案！"},
    {"Are You Sure You Want to Exit the Program?", "您确定要退出程序吗？", "您確定要結束程式嗎？"},
    {"The Source Code Must Be Rebuild!", "必须重新生成项目！", "必須重新建置專案！"},
    {"The PC Is Over Code Size, Reset ICE!", "PC 超出代码范围，将复位 ICE！", "PC 超出程式碼範圍，將重置 ICE！"}, // index 40
    {"There Is No Opened Editor!", "没有打开的编辑窗口！", "沒有開啟的編輯視窗！"},
    {"The Source Code Is First Time Build!", "这是首次生成此项目！", "這是首次建置此專案！"},
    {R"(The Project Name include invalid char set. Such as: \ / : ; ,)", R"(项目名称含有无效字符，例如：\ / : ; ,)", R"(專案名稱含有無效字元，例如：\ / : ; ,)"},
    {"Do you want to calculate the best IRCF value automatically ?", "要自动计算最佳 IRCF 值吗？", "要自動計算最佳 IRCF 值嗎？"},
    {"The best IRCF had been calculated.", "最佳 IRCF 值已计算完成。", "最佳 IRCF 值已計算完成。"},
    {"Project Chip is not supported.", "不支持项目所用的芯片。", "不支援專案所用的晶片。"},
    {"This project uses a compiler that you have not approved yet. Do you want to run it?", "此项目使用的编译器尚未经您允许。要运行它吗？", "此專案使用的編譯器尚未經您允許。要執行它嗎？"},
    {"%1 contains characters that its encoding %2 does not support. Save it as UTF-8?", "%1 含有其编码 %2 不支持的字符。要保存为 UTF-8 吗？", "%1 含有其編碼 %2 不支援的字元。要儲存為 UTF-8 嗎？"},
    {"The project could not be saved. Close it without saving?", "无法保存项目。仍要关闭而不保存吗？", "無法儲存專案。仍要關閉而不儲存嗎？"},
    {"This file no longer exists. Do you want to create it again?", "此文件已不存在。要重新创建吗？", "此檔案已不存在。要重新建立嗎？"}, // index 50
    {"Another program has changed this file.", "其他程序更改了此文件。", "其他程式變更了此檔案。"},
    {"Please wait one second before you press a key. Letters have no effect.", "请等待一秒后再按键。字母键无效。", "請等待一秒後再按鍵。字母鍵無效。"},
    {"Cannot write %1", "无法写入 %1", "無法寫入 %1"},
    {"%1 has unsaved changes in another page. Please save or close that page first.", "%1 在另一页面中有未保存的更改。请先保存或关闭该页面。", "%1 在另一個頁面中有未儲存的變更。請先儲存或關閉該頁面。"},
    {"%1 cannot be opened, because %2 cannot drive an LCD.", "无法打开 %1，因为 %2 不能驱动 LCD。", "無法開啟 %1，因為 %2 不能驅動 LCD。"},
    {"Updating it discards any unsaved changes to the project settings.", "重新加载后，尚未保存的项目设置将会丢失。", "重新載入後，尚未儲存的專案設定將會遺失。"},
    {"The project already contains a source file named %1 with another extension. Please choose another name.", "项目中已有名为 %1 但扩展名不同的源文件。请使用其他名称。", "專案中已有名為 %1 但副檔名不同的原始檔。請使用其他名稱。"},
};
static_assert(std::size(Message) == txCount);

static const TLanguageText ImportantMessage[] = {
    {"Important Notice : \n\nBecause the LVR is 2.1V, the FIRC must be below 2MHz(included).",
     "重要提示 :\n\n因为 LVR 为 2.1V，FIRC 必须在 2MHz 以下（含 2MHz）。",
     "重要提示 :\n\n因為 LVR 為 2.1V，FIRC 必須在 2MHz 以下（含 2MHz）。\n"
     "Because the LVR is 2.1V, the FIRC must be below 2MHz(included)."},
    {"Important Notice : \n\nLVR option changed to \"3.1V, Always Enable\" mode.",
     "重要提示 :\n\nLVR 选项已改为 \"3.1V, Always Enable\" 模式。",
     "重要提示 :\n\nLVR 選項已改為 \"3.1V, Always Enable\" 模式。\n"
     "LVR option changed to \"3.1V, Always Enable\" mode."},
    {"Important Notice : \n\n1.LVR option changed to \"3.1V, Always Enable\" mode.\n2.Remove nREUSE option.",
     "重要提示 :\n\n1.LVR 选项已改为 \"3.1V, Always Enable\" 模式。\n2.已移除 nREUSE 选项。",
     "重要提示 :\n\n1.LVR 選項已改為 \"3.1V, Always Enable\" 模式。\n"
     "LVR option changed to \"3.1V, Always Enable\" mode.\n"
     "2.已移除 nREUSE 選項。\n"
     "Remove nREUSE option."},
    {"Important Notice : \n\nLVR option change LVR 2.1V to \"3.1V, Always Enable\".",
     "重要提示 :\n\nLVR 选项已由 LVR 2.1V 改为 \"3.1V, Always Enable\"。",
     "重要提示 :\n\nLVR 選項已由 LVR 2.1V 改為 \"3.1V, Always Enable\"。\n"
     "LVR option change LVR 2.1V to \"3.1V, Always Enable\"."},
    {"Important Notice : \n\nThe REUSE function is not supported in standard C projects.\n"
     " Do not enable the REUSE function.\n",
     "重要提示 :\n\n标准 C 项目不支持 REUSE 功能。\n请勿启用 REUSE 功能。\n",
     "重要提示 :\n\n標準 C 專案不支援 REUSE 功能。\n請勿啟用 REUSE 功能。\n"},
};

// clang-format on

QString GetLangMessage(quint32 language, int index) { return TextOf(Message, language, index); }
QString GetLangImportantMessage(quint32 language, int index) {
    return TextOf(ImportantMessage, language, index);
}
