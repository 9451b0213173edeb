#pragma once

#include "segmira/Panel.h"

struct LcdChipInfo;

// A panel is stored in three files with the same name: the components in .LCD, only their SEG and COM lines
// in .CFG, and the pictures in .LBF. If ReadPanel() or WritePanel() fails, it returns a message for the user.
// ReadPanel() then leaves the panel unchanged. WritePanel() only replaces old files after all new files have
// been written completely.
std::optional<TMessageBox> ReadPanel(const QString &path, const LcdChipInfo &chip, size_t patternCount,
                                     TPanel &panel);
// Call this with a panel that ReadPanel() has just read from the path. Returns false if its files do not
// belong together, for example because a save was interrupted.
bool WereSavedTogether(const QString &path, const TPanel &panel);
// WritePanel() replaces the ".CFG" file next to the panel. If this file belongs to another program, returns
// its path, otherwise "". If it is a link, which may come from another person, returns the path of its
// target.
QString OtherFileToReplace(const QString &path);
std::optional<TMessageBox> WritePanel(const QString &path, const LcdChipInfo &chip, const TPanel &panel);

// Returns the path under which a panel is saved: with the extension ".LCD". If a file exists whose name
// differs only in case, returns the path of that file.
QString PanelFileName(const QString &name);
