#include "pixmira/LcdConfig.h"

#include "platform/Files.h"
#include "platform/Numbers.h"
#include "platform/Xml.h"

int TMemoryField::ValueIn(const QByteArray &rPlane, const QByteArray &fPlane) const {
    const QByteArray &image = Plane == 1 ? rPlane : fPlane;
    if (Location < 0 || Location >= image.size() || StartBit < 0 || StartBit > 7) return 0;
    const int bits = std::clamp(Length, 0, 8 - StartBit);
    return (std::uint8_t(image[Location]) >> StartBit) & ((1 << bits) - 1);
}

// Reads numbers. IsGood becomes false at the first text that is not a number, and stays false.
class TNumberReader {
public:
    bool IsGood = true;

    void Read(const QString &text, int &value) {
        if (!ReadInto(value, text)) IsGood = false;
    }
    void ReadAttribute(const QDomElement &element, const char *name, int &value, bool isRequired) {
        if (isRequired || element.hasAttribute(name)) Read(element.attribute(name), value);
    }
};

static void ReadField(TNumberReader &reader, const QDomElement &element, TMemoryField &field) {
    const std::pair<const char *, int *> numbers[] = {{"Location", &field.Location},
                                                      {"StartBit", &field.StartBit},
                                                      {"Length", &field.Length},
                                                      {"Plane", &field.Plane}};
    for (const auto &[name, number] : numbers)
        if (const QDomElement child = element.firstChildElement(name); !child.isNull())
            reader.Read(child.text(), *number);
}

static ConfigureObject ReadChip(TNumberReader &reader, const QDomElement &chip) {
    ConfigureObject config;
    if (const QDomElement type = chip.firstChildElement("AddressType"); !type.isNull())
        reader.Read(type.text(), config.AddressType);
    ReadField(reader, chip.firstChildElement("LcdOn"), config.LcdOn);
    config.LcdOn.Length = 1;

    const QDomElement duty = chip.firstChildElement("LcdDuty");
    ReadField(reader, duty, config.LcdDuty);
    for (QDomElement node = duty.firstChildElement("Option"); !node.isNull();
         node = node.nextSiblingElement("Option")) {
        TDutyOption &option = config.Options.emplace_back();
        option.Name = node.text();
        reader.ReadAttribute(node, "value", option.Value, true);
        reader.ReadAttribute(node, "com", option.Com, true);
        reader.ReadAttribute(node, "seg", option.Seg, true);
        reader.ReadAttribute(node, "startCom", option.StartCom, false);
        reader.ReadAttribute(node, "startSeg", option.StartSeg, false);
    }
    return config;
}

int TConfigManager::LoadLcdConfigure(const QString &path) {
    const auto document = ReadXml(ReadFile(path).value_or(QByteArray()));
    if (!document) return 0;
    TNumberReader reader;
    for (QDomElement chip = document->documentElement().firstChildElement(); !chip.isNull();
         chip = chip.nextSiblingElement()) {
        const ConfigureObject config = ReadChip(reader, chip);
        if (!reader.IsGood || !chip.hasAttribute("ic")) return 0;
        m_Chips.push_back({chip.attribute("ic"), config});
    }
    return 1;
}

const ConfigureObject *TConfigManager::FindChipConfig(const QString &chip) const {
    for (const TChip &known : m_Chips)
        if (known.Name == chip) return &known.Config;
    return nullptr;
}
