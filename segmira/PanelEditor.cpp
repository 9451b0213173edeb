#include "segmira/PanelEditor.h"

#include <algorithm>

void TPanelEditor::Replace(TPanel panel) {
    Panel = std::move(panel);
    IsModified = false;
    m_Band = m_BlockBefore = {};
    m_Undo.clear();
    m_Redo.clear();
    CopySelectedLines();
}

void TPanelEditor::CopySelectedLines() {
    if (const PanelComponent *selected = Panel.SelectedComponent()) {
        Seg = selected->Seg;
        Com = selected->Com;
    }
}

// ---- Positions and sizes

static QSize PatternSize(const std::vector<TPattern> &patterns, int index) {
    return index >= 0 && index < int(patterns.size()) ? patterns[index].Size : QSize(0, 0);
}

QSize TPanelEditor::SizeOf(const PanelComponent &component) const {
    if (!component.Bitmap) return PatternSize(Patterns, component.Pattern);
    const TPicture *picture = Panel.Pictures.Find(component.Bitmap);
    return picture ? picture->Size : QSize(0, 0);
}

const PanelComponent *TPanelEditor::ComponentAt(QPoint point) const {
    for (const PanelComponent &component : Panel.Components)
        if (RectOf(component).contains(point)) return &component;
    return nullptr;
}

bool TPanelEditor::HasDotAt(const PanelComponent &component, QPoint point) const {
    if (!RectOf(component).contains(point)) return false;
    const QPoint dot = point - component.Position();
    if (const TPicture *picture = Panel.Pictures.Find(component.Bitmap))
        return picture->Kind == TPicture::FromFile || picture->IsDot(dot);
    const TPattern &pattern = Patterns[component.Pattern];
    return pattern.Cells[dot.y() * pattern.Size.width() + dot.x()] == '1';
}

TPanelEditor::TRoom TPanelEditor::FindRoom(QPoint &point) const {
    if (!QRect({}, Area).contains(point)) return Outside;
    if (Panel.Components.size() >= TPanel::MaxComponents) return Full;
    point = {point.x() / Grid.width() * Grid.width(), point.y() / Grid.height() * Grid.height()};
    // The rectangles of neighbouring components may overlap by one pixel.
    const auto inner = [](const QRect &rect) { return rect.adjusted(0, 0, -1, -1); };
    const QRect wanted = inner({point, PatternSize(Patterns, CurrentPattern)});
    for (const PanelComponent &component : Panel.Components)
        if (inner(RectOf(component)).intersects(wanted)) return Overlap;
    return Free;
}

// ---- One component

void TPanelEditor::Add(QPoint position, int picture) {
    BeforeChange();
    PanelComponent component{uint8_t(Seg), uint8_t(Com), 0, 0, int16_t(CurrentPattern), int16_t(picture)};
    component.MoveBy(position);
    Panel.Components.push_back(component);
    Panel.Selected = int(Panel.Components.size()) - 1;
}

bool TPanelEditor::Pick(QPoint point, bool betweenDots) {
    if (!QRect({}, Area).contains(point)) return false;
    const auto hit =
        std::find_if(Panel.Components.begin(), Panel.Components.end(), [&](const PanelComponent &component) {
            return betweenDots ? RectOf(component).contains(point) : HasDotAt(component, point);
        });
    if (hit == Panel.Components.end()) return false;
    Panel.Selected = int(hit - Panel.Components.begin());
    m_LastChange = Single;
    CopySelectedLines();
    return true;
}

void TPanelEditor::MoveSelected(QPoint distance) {
    PanelComponent *selected = Panel.SelectedComponent();
    if (!selected || distance.isNull()) return;
    BeforeChange(Position);
    selected->MoveBy(distance);
}

bool TPanelEditor::StepSelected(QPoint distance) {
    const PanelComponent *selected = Panel.SelectedComponent();
    if (!selected || !QRect({}, Area).contains(selected->Position() + distance)) return false;
    MoveSelected(distance);
    return true;
}

void TPanelEditor::DeleteSelected() {
    auto &components = Panel.Components;
    if (components.empty()) return;
    BeforeChange();
    components.erase(components.begin() + Panel.Selected);
    if (components.empty()) Panel.Pictures = {};
    Panel.Selected = std::clamp(Panel.Selected, 0, std::max(0, int(components.size()) - 1));
    CopySelectedLines();
}

void TPanelEditor::SetLines(int seg, int com) {
    Seg = seg;
    Com = com;
    PanelComponent *selected = Panel.SelectedComponent();
    if (!selected || (selected->Seg == seg && selected->Com == com)) return;
    BeforeChange(Lines);
    selected->Seg = uint8_t(seg);
    selected->Com = uint8_t(com);
}
