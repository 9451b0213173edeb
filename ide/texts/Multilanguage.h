#pragma once

#include <QString>

// The language of all windows: 0 English, 1 Simplified Chinese, 2 Traditional Chinese.
extern quint32 g_iLanguage;

// Every function gives one entry of its category, and an empty text for an unknown language or index.
using TLanguageCategory = QString (*)(quint32 language, int index);

// The main window: see MainWindowTexts.cpp. A menu's own caption is entry 0. The hints follow the menu of the
// same name entry by entry.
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

// Messages and buttons that many windows share, and notices: see MessageTexts.cpp.
// clang-format off
enum TMessageText {
    txNone, txOk, txCancel, txYes, txNo, txAbort, txRetry, txIgnore, txAll, txNoToAll, txYesToAll,
    txNotice, // the caption of nearly every message
    txSaveBeforeClose, txBeginOfFile, txEndOfFile,
    txReplace, // append the found text and "' ?"
    txKeyInNumber, txCannotLoadProject, txNoProjectToAddTo, txCannotOpenFile, txCannotReadChipList,
    txSelectChip, txProjectNameEmpty, txNoProjectLocation, txCannotLoadChipList, txSelectDirectory,
    txCannotCreateDirectory, txNoAutorenew, txUpdateFile, txSeriesNotSupported, txChipNotSupported,
    txFileNotFound, txOverwriteFile, txFileInProject, txNoHelpFile, txNoTemplate, txNoHeaderFile,
    txNoAsmFile, txExitProgram, txMustRebuild, txPcOverCodeSize, txNoEditor, txFirstBuild,
    txBadProjectName, txCalculateIrcf, txIrcfCalculated, txProjectChipNotSupported,
    txRunCompiler, // append the program
    txSaveAsUtf8, // of a file name and an encoding
    txCloseUnsaved, txRecreateFile, txFileChanged, txPauseBeforeKeys,
    txCount
};
// clang-format on
// Notices about the configuration of single chips.
enum TImportantMessage { imFircLimited, imLvrChanged, imLvrChangedReuseRemoved, imLvrRaised, imNoReuseInC };
QString GetLangMessage(quint32 language, int index);
QString GetLangImportantMessage(quint32 language, int index);

// The dialogs: see DialogTexts.cpp. Entry 0 is the window's caption.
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
QString GetLangMakeLibraryDialog(quint32 language, int index, const QString &compiler); // "PICC" or any other
QString GetLangSelectDataDialog(quint32 language, int index);
QString GetLangSmallDialogs(quint32 language, int index);
QString GetLangPackageRequestForm(quint32 language, int index);
