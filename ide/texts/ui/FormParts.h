#pragma once

#include "ide/texts/Multilanguage.h"

#include <QList>

class QBoxLayout;
class QGroupBox;
class QPushButton;
class QWidget;
class TForm;

// Control k shows entry k of the category in the language of the moment; null skips an entry. Takes forms,
// labels, buttons, group boxes and the pages of a tab control.
void ShowTexts(TLanguageCategory category, const QList<QWidget *> &controls);

QBoxLayout *ButtonRow(const QList<QWidget *> &buttons);                     // at the right
QBoxLayout *OkCancelRow(TForm &form, QPushButton *ok, QPushButton *cancel); // they close the form
QGroupBox *GroupOf(const QList<QWidget *> &controls);                       // one below the other
