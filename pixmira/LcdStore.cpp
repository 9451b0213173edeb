#include "pixmira/LcdStore.h"

#include "platform/Files.h"
#include "platform/Paths.h"
#include "platform/Xml.h"
#include "tools/common/Numbers.h"

#include <QDateTime>
#include <QFileInfo>

#include <algorithm>
#include <map>
#include <tuple>

static constexpr int MaxItems = 16384, MaxPlace = 1 << 20;

bool _LCD::HasValidSize() const {
    return Width >= 0 && Height >= 0 && std::int64_t(Width) * Height <= std::int64_t(sizeof Image);
}

void _LCD::SetImage(const QByteArray &pixels) {
    constexpr int capacity = sizeof Image;
    const bool isComplete = std::int64_t(Width) * Height <= pixels.size();
    if (isComplete && Width > 0 && Width <= capacity) Height = std::min(Height, capacity / Width);
    std::fill(std::begin(Image), std::end(Image), 0);
    std::copy_n(pixels.begin(), std::min<std::size_t>(pixels.size(), sizeof Image), Image);
}

// ---- Items

_LCD CLcdStore::GetLcdData(int number) const { return Exists(number) ? m_Items[number - 1] : _LCD(); }

std::vector<_LCD> CLcdStore::GetSelect() const {
    std::vector<_LCD> selected;
    for (const _LCD &item : m_Items)
        if (item.Select) selected.push_back(item);
    return selected;
}

bool CLcdStore::Add(const _LCD &item) {
    if (!item.HasValidSize() || GetCount() >= MaxItems) return false;
    m_Items.push_back(item);
    SetLcdPosition(GetCount(), item.X, item.Y);
    return true;
}

int CLcdStore::Delete(int number) {
    if (!Exists(number)) return 0;
    m_Items.erase(m_Items.begin() + number - 1);
    return 1;
}

void CLcdStore::DeleteSelected() {
    std::erase_if(m_Items, [](const _LCD &item) { return item.Select != 0; });
}

void CLcdStore::SetLcdComSeg(int number, int com, int seg) {
    if (!Exists(number)) return;
    m_Items[number - 1].Com = std::int8_t(com);
    m_Items[number - 1].Seg = std::int8_t(seg);
}

void CLcdStore::SetLcdPosition(int number, int x, int y) {
    if (!Exists(number)) return;
    m_Items[number - 1].X = std::clamp(x, -MaxPlace, MaxPlace);
    m_Items[number - 1].Y = std::clamp(y, -MaxPlace, MaxPlace);
}

void CLcdStore::SetLcdSelect(int number, bool selected) {
    if (!Exists(number)) return;
    m_Items[number - 1].Select = selected ? 2 : 0;
    m_Items[number - 1].DrawRect = selected;
}

void CLcdStore::ClearSelection() {
    for (_LCD &item : m_Items)
        item.Select = item.DrawRect = 0;
}

// ---- Reading

int CLcdStore::Refuse(int reason, const QString &text) {
    m_ErrorText = text;
    return reason;
}

static QString ImageFileOf(const QString &fileName) {
    return AsOnDisk(WithExtension(fileName, {}) + "_LCD.xml");
}

// The first line of a panel file is the chip's name, sometimes followed by "V" and a version: "Corvo07V1.2".
static bool IsForChip(const QString &firstLine, const QString &chip) {
    if (!firstLine.startsWith(chip, Qt::CaseInsensitive)) return false;
    const QString rest = firstLine.mid(chip.size());
    return rest.isEmpty() || rest[0] == 'V' || !rest[0].isLetterOrNumber();
}

static _LCD ReadItem(const QByteArray &line) {
    const QList<QByteArray> fields = line.split(',');
    const auto number = [&](int field) { return ReadLeadingNumber(fields.value(field).toStdString()); };
    _LCD item;
    item.Com = std::int8_t(number(0));
    item.Seg = std::int8_t(number(1));
    item.X = std::clamp(number(2), -MaxPlace, MaxPlace);
    item.Y = std::clamp(number(3), -MaxPlace, MaxPlace);
    item.Number = fields.value(4).trimmed().toUInt();
    return item;
}

int CLcdStore::LoadLcdFile(const QString &fileName, const QString &chip) {
    if (fileName.isEmpty()) return Refuse(1, "Null file name!");
    if (!QFileInfo::exists(fileName)) return Refuse(2, "LCD file does not exist!");
    const auto content = ReadFile(fileName);
    if (!content) return Refuse(4, "Can not open file!");

    QList<QByteArray> lines = content->split('\n');
    QString firstLine = QString::fromLatin1(lines.takeFirst()).trimmed();
    // Remove control characters. The name will also be written to the picture file, and XML forbids them.
    firstLine.removeIf([](QChar c) { return c < u' '; });
    const bool isChipKnown = !chip.isEmpty() && chip != "0";
    if (isChipKnown && !IsForChip(firstLine, chip))
        return Refuse(3, "Chip type does not match with LCD file");

    std::vector<_LCD> items;
    for (const QByteArray &line : lines) {
        const QByteArray text = line.trimmed();
        if (text.isEmpty() || text[0] < '0' || text[0] > '9') continue;
        // Panels of Segmira have the same extension, but they separate the numbers with spaces.
        if (!text.contains(',') || items.size() >= MaxItems)
            return Refuse(4, FileNameOf(fileName) +
                                 " is not a panel of the LCD Editor.\nPanels of the LCD Panel Editor have "
                                 "the same extension, but a different format.");
        items.push_back(ReadItem(text));
    }
    const QString imageFile = ImageFileOf(fileName);
    const QByteArray images = ReadFile(imageFile).value_or(QByteArray());
    const bool isNewer = QFileInfo(imageFile).lastModified() > QFileInfo(fileName).lastModified();
    TImageResult pictures = items.empty() ? Added : DoNotMatch;
    if (QFileInfo::exists(imageFile)) pictures = LoadLCDXml2AddImage(images, isNewer, items);
    if (pictures == Unreadable)
        return Refuse(5, "The panel cannot be opened, because its pictures in " + FileNameOf(imageFile) +
                             " cannot be read.");

    m_Items = std::move(items);
    m_ChipName = isChipKnown ? firstLine.left(chip.size()) : firstLine;
    m_OnDisk = *content + images;
    m_ErrorText.clear();
    if (pictures == DoNotMatch)
        m_ErrorText = QString("The pictures in %1 are missing or do not match %2.\nPlease check the panel "
                              "before you save it.")
                          .arg(FileNameOf(imageFile), FileNameOf(fileName));
    return 0;
}

// Reads the picture file, which contains all items again. Each item in "items" gets the picture of the item
// with the same COM line, SEG line and position. If several items match, they get their pictures in the order
// of the file.
//
// Save() replaces the picture file first. If a save was interrupted before the .lcd file was replaced, only
// the picture file contains the latest items. So if the files do not match and the picture file is newer, its
// items replace those in "items".
CLcdStore::TImageResult CLcdStore::LoadLCDXml2AddImage(const QByteArray &content, bool isNewer,
                                                       std::vector<_LCD> &items) {
    const auto document = ReadXml(content);
    if (!document) return Unreadable;
    std::multimap<std::tuple<int, int, int, int>, _LCD *> wanted;
    for (_LCD &item : items)
        wanted.emplace(std::tuple(item.Com, item.Seg, item.X, item.Y), &item);

    std::vector<_LCD> drawn;
    const QDomElement root = document->documentElement();
    for (QDomElement group = root.firstChildElement(); !group.isNull(); group = group.nextSiblingElement())
        for (QDomElement node = group.firstChildElement("Item"); !node.isNull();
             node = node.nextSiblingElement("Item")) {
            const auto number = [&](const char *name) { return node.attribute(name).toInt(); };
            _LCD item;
            item.Com = std::int8_t(number("Com"));
            item.Seg = std::int8_t(number("Seg"));
            item.X = std::clamp(number("x"), -MaxPlace, MaxPlace);
            item.Y = std::clamp(number("y"), -MaxPlace, MaxPlace);
            item.Number = drawn.size();
            if (const QString pixels = node.firstChildElement().text(); !pixels.isEmpty()) {
                item.Width = number("width");
                item.Height = number("height");
                item.SetImage(pixels.toLatin1());
            }
            if (!item.HasValidSize() || drawn.size() >= MaxItems) return Unreadable;
            drawn.push_back(item);
            const auto found = wanted.find({item.Com, item.Seg, item.X, item.Y});
            if (found == wanted.end()) continue;
            item.Number = found->second->Number;
            *found->second = item;
            wanted.erase(found);
        }
    // Saving the panel would replace this file, so it must not belong to another program. In a project from
    // another person, it could be a link to any of the user's files.
    if (drawn.empty() && root.tagName() != "Velmor") return Unreadable;
    if (drawn.size() == items.size() && wanted.empty()) return Added;
    if (isNewer && !drawn.empty()) items = std::move(drawn);
    return DoNotMatch;
}

bool CLcdStore::HasChanged(const QString &fileName) const {
    const auto content = ReadFile(fileName);
    return content && *content + ReadFile(ImageFileOf(fileName)).value_or(QByteArray()) != m_OnDisk;
}

// ---- Writing

QByteArray CLcdStore::LcdText() const {
    QByteArray text = m_ChipName.toLatin1() + "\r\n";
    for (const _LCD &item : m_Items)
        text += QString::asprintf("%d, %d, %d, %d, %u\r\n", item.Com, item.Seg, item.X, item.Y, item.Number)
                    .toLatin1();
    return text;
}

QByteArray CLcdStore::LcdXml() const {
    QByteArray text = "<?xml version=\"1.0\"  encoding=\"UTF-8\"?>\n<Velmor>\n\t<ChipType name = \"" +
                      m_ChipName.toHtmlEscaped().toUtf8() + "\">\n";
    for (const _LCD &item : m_Items) {
        text += QString::asprintf("\t\t<Item Com=\"%d\" Seg=\"%d\" x=\"%d\" y=\"%d\" width=\"%d\" "
                                  "height=\"%d\">\n\t\t\t<Image>",
                                  item.Com, item.Seg, item.X, item.Y, item.Width, item.Height)
                    .toLatin1();
        for (int row = 0; row < item.Height; ++row)
            for (int column = 0; column < item.Width; ++column)
                text += item.IsDark(column, row) ? '1' : '0';
        text += "</Image>\n\t\t</Item>\n";
    }
    return text + "\t</ChipType>\n</Velmor>\n";
}

int CLcdStore::Save(const QString &fileName) {
    m_ErrorText.clear();
    if (fileName.isEmpty()) {
        m_ErrorText = "Save file name is empty";
        return 0;
    }
    const QByteArray panel = LcdText(), images = LcdXml();
    if (WriteFilesTogether({{ImageFileOf(fileName), images}, {fileName, panel}}).isEmpty()) {
        m_OnDisk = panel + images;
        return 1;
    }
    m_ErrorText = "Can not open file!\n" + fileName;
    return 0;
}
