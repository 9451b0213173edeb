#include "ide/debugger/ui/StatusLists.h"

#include "ide/chip/ConfigObject.h"
#include "platform/Numbers.h"
#include "platform/controls/ValueListEditor.h"

void FillIceStatusList(TValueListEditor &list) {
    list.Clear();
    list.SetTitles("ICE Register Status", "Value");
    for (const char *key : {"W", "PC", "Stack Over Flow", "Stack Under Flow", "EV_ADR8", "SPout"})
        list.SetValue(key, "0");
}

void ShowIceStatus(TValueListEditor &list, const IceBoardStatus &now, const IceBoardStatus &before) {
    const auto show = [&](const char *key, uint16_t value, uint16_t previous) {
        list.SetValue(key, HexText(value, 4), value != previous);
    };
    show("W", now.W, before.W);
    show("PC", now.PC, before.PC);
    show("Stack Over Flow", now.StackOverFlow.Value, before.StackOverFlow.Value);
    show("Stack Under Flow", now.StackUnderFlow.Value, before.StackUnderFlow.Value);
}

void ShowIceRegisters(TValueListEditor &list, const TConfigObject &config, std::span<const uint8_t> rPlane) {
    const auto show = [&](const char *name, int mask, int digits) {
        const auto address = IceRegister(config, name);
        const bool present = address && *address >= 0 && size_t(*address) < rPlane.size();
        list.SetValue(name, present ? HexText(rPlane[*address] & mask, digits) : "-");
    };
    show("EV_ADR8", 0xFF, 4);
    show("SPout", 0x0F, 1);
}

static QString StackKey(int level) { return QString("Stack%1").arg(level); }

void InitStackPanel(TValueListEditor &list, int levels) {
    list.Clear();
    list.SetTitles("Stack Level", "Address");
    for (int level = 0; level < levels; ++level)
        list.SetValue(StackKey(level), "");
}

void ShowStack(TValueListEditor &list, const std::vector<int> &words, const std::vector<int> &before) {
    for (size_t level = 0; level < words.size(); ++level)
        list.SetValue(StackKey(int(level)), HexText(uint16_t(words[level]), 4),
                      level < before.size() && words[level] != before[level]);
}
