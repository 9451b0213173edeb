#pragma once

#include "ide/texts/Multilanguage.h"

#include <QList>

class QBoxLayout;
class QGroupBox;
class QPushButton;
class QWidget;
class TForm;

// Sets the captions of controls in the current language: control k gets entry k of the category. A null
// pointer skips an entry. The controls can be forms, labels, buttons, group boxes and pages of a tab control.
void ShowTexts(TLanguageCategory category, const QList<QWidget *> &controls);

// Returns a row of buttons that are aligned to the right.
QBoxLayout *ButtonRow(const QList<QWidget *> &buttons);
// Like ButtonRow(), but also connects the buttons: they close the form with the result mrOk or mrCancel.
QBoxLayout *OkCancelRow(TForm &form, QPushButton *ok, QPushButton *cancel);
// Returns a group box that contains the controls, one below the other.
QGroupBox *GroupOf(const QList<QWidget *> &controls);
