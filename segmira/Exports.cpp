#include "segmira/Segmira.h"

QWidget *Orl8LCDeditor_CreateWindow(QWidget *) { return nullptr; }
void Orl8LCDeditor_ChipInfo(const LcdChipInfo *) {}
int Orl8LCDeditor_OpenFile(const char *) { return 0; }
void Orl8LCDeditor_StartDebug(int) {}
void Orl8LCDeditor_UpdateLCDPanel(const uint8_t *) {}
int Orl8LCDeditor_EndDebug() { return 0; }
