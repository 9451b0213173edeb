#pragma once

#include "segmira/Panel.h"

struct LcdChipInfo;

// A panel lies in three files of one name: the components in .LCD, their lines alone in .CFG, and the
// pictures in .LBF. Both functions give the message when something went wrong; then panel and files stay as
// they were.
std::optional<TMessageBox> ReadPanel(const QString &path, const LcdChipInfo &chip, size_t patternCount,
                                     TPanel &panel);
// Of a panel that was read from there: false when its files belong to different ones.
bool WasSavedWhole(const QString &path, const TPanel &panel);
std::optional<TMessageBox> WritePanel(const QString &path, const LcdChipInfo &chip, const TPanel &panel);

// What the file will be called: the name with ".LCD", or as an existing one is spelled.
QString PanelFileName(const QString &name);
