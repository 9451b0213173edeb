#pragma once

#include <QString>

// The language of all windows: 0 English, 1 Simplified Chinese, 2 Traditional Chinese.
extern quint32 g_iLanguage;

// Each GetLang function returns one text of its category, or "" if the language or the index is unknown. The
// language is a value of g_iLanguage.
using TLanguageCategory = QString (*)(quint32 language, int index);

// The texts of the main window are in MainWindowTexts.cpp. Entry 0 of a menu is the caption of the menu
// itself. A toolbar hint has the same index as the menu item that it belongs to.
QString GetLangPanelCaption(quint32 language, int index);
QString GetLangFileMenu(quint32 language, int index);
QString GetLangEditMenu(quint32 language, int index);
QString GetLangViewMenu(quint32 language, int index);
QString GetLangProjectMenu(quint32 language, int index);
QString GetLangBuildMenu(quint32 language, int index);
QString GetLangDebugMenu(quint32 language, int index);
QString GetLangToolsMenu(quint32 language, int index);
QString GetLangWindowMenu(quint32 language, int index);
QString GetLangHelpMenu(quint32 language, int index);
QString GetLangFileToolbarHint(quint32 language, int index);
QString GetLangEditToolbarHint(quint32 language, int index);
QString GetLangProjectToolbarHint(quint32 language, int index);
QString GetLangBuildToolbarHint(quint32 language, int index);
QString GetLangDebugToolbarHint(quint32 language, int index);
QString GetLangPopupMenu(quint32 language, int index);

// The indexes for GetLangMessage(): messages, and the captions of common buttons. The texts are in
// MessageTexts.cpp, in the same order.
// clang-format off
enum TMessageText {
    txNone, txOk, txCancel, txYes, txNo, txAbort, txRetry, txIgnore, txAll, txNoToAll, txYesToAll,
    txNotice, // the title of nearly all message windows
    txSaveBeforeClose, txBeginOfFile, txEndOfFile,
    txReplace, // an unfinished question: append the found text and "' ?"
    txKeyInNumber, txCannotLoadProject, txNoProjectToAddTo, txCannotOpenFile, txCannotReadChipList,
    txSelectChip, txProjectNameEmpty, txNoProjectLocation, txCannotLoadChipList, txSelectDirectory,
    txCannotCreateDirectory, txNoAutorenew, txUpdateFile, txSeriesNotSupported, txChipNotSupported,
    txFileNotFound, txOverwriteFile, txFileInProject, txNoHelpFile, txNoTemplate, txNoHeaderFile,
    txNoAsmFile, txExitProgram, txMustRebuild, txPcOverCodeSize, txNoEditor, txFirstBuild,
    txBadProjectName, txCalculateIrcf, txIrcfCalculated, txProjectChipNotSupported,
    txRunCompiler, // append "\n" and the path of the compiler
    txSaveAsUtf8, // contains %1 for the file name and %2 for its encoding
    txCloseUnsaved, txRecreateFile, txFileChanged, txPauseBeforeKeys,
    txCannotWrite, txUnsavedInOtherPage, // contain %1 for the path
    txNoLcd, // contains %1 for the name of the LCD file and %2 for the chip
    txSettingsLost,
    txNameInProject, // contains %1 for the name of the file without its extension
    txCount
};
// clang-format on
// The indexes for GetLangImportantMessage(): notices about the configuration of certain chips.
enum TImportantMessage { imFircLimited, imLvrChanged, imLvrChangedReuseRemoved, imLvrRaised, imNoReuseInC };
QString GetLangMessage(quint32 language, int index);
QString GetLangImportantMessage(quint32 language, int index);

// The texts of the dialogs are in DialogTexts.cpp. Entry 0 is the title of the window, except in the
// categories ChipChoice and ProjectSettingsPages, which contain further texts of a window.
QString GetLangNewProjectDialog(quint32 language, int index);
QString GetLangNewLibraryDialog(quint32 language, int index);
QString GetLangChipChoice(quint32 language, int index);
QString GetLangInterruptDialog(quint32 language, int index);
QString GetLangFindDialog(quint32 language, int index);
QString GetLangFindReplaceDialog(quint32 language, int index);
QString GetLangGotoDialog(quint32 language, int index);
QString GetLangRemoveFromProjectDialog(quint32 language, int index);
QString GetLangOptionsDialog(quint32 language, int index);
QString GetLangAboutDialog(quint32 language, int index);
QString GetLangProjectSettingsDialog(quint32 language, int index);
QString GetLangProjectSettingsPages(quint32 language, int index);
// Entry 0, the title, is different if the project's compiler is "PICC".
QString GetLangMakeLibraryDialog(quint32 language, int index, const QString &compiler);
QString GetLangSelectDataDialog(quint32 language, int index);
QString GetLangSmallDialogs(quint32 language, int index);
QString GetLangPackageRequestForm(quint32 language, int index);
