// Part of TPanelEditor: blocks of components, the clipboard, undo and redo.
#include "segmira/PanelEditor.h"

#include <algorithm>

constexpr size_t HistoryLength = 6;

static bool IsInBlock(const PanelComponent &component) { return component.InBlock; }

bool TPanelEditor::HasBlock() const {
    return std::any_of(Panel.Components.begin(), Panel.Components.end(), IsInBlock);
}

QRect TPanelEditor::BlockRect() const {
    QRect rect;
    for (const PanelComponent &component : Panel.Components)
        if (component.InBlock) rect |= RectOf(component);
    return rect;
}

void TPanelEditor::EndBlock() {
    ReleaseBlock();
    for (PanelComponent &component : Panel.Components)
        component.InBlock = false;
}

// ---- The mouse

void TPanelEditor::PressBlock(QPoint point) {
    if (Panel.Components.empty()) return;
    m_Anchor = point;
    if (const QRect block = BlockRect(); block.contains(point)) {
        m_BlockBefore = block;
        m_PanelBefore = Panel;
    } else {
        EndBlock();
        m_Band = {point, QSize(1, 1)};
    }
}

void TPanelEditor::DragBlock(QPoint point) {
    if (!m_Band.isNull()) {
        m_Band = QRect(QPoint(std::min(m_Anchor.x(), point.x()), std::min(m_Anchor.y(), point.y())),
                       QPoint(std::max(m_Anchor.x(), point.x()), std::max(m_Anchor.y(), point.y())));
    } else if (!m_BlockBefore.isNull()) {
        const QPoint wanted = m_BlockBefore.topLeft() + point - m_Anchor;
        const QSize room = Area - m_BlockBefore.size();
        const QPoint position(std::max(0, std::min(wanted.x(), room.width())),
                              std::max(0, std::min(wanted.y(), room.height())));
        const QPoint distance = position - BlockRect().topLeft();
        for (PanelComponent &component : Panel.Components)
            if (component.InBlock) component.MoveBy(distance);
    }
}

void TPanelEditor::ReleaseBlock() {
    if (!m_Band.isNull())
        for (PanelComponent &component : Panel.Components)
            component.InBlock = RectOf(component).intersects(m_Band);
    if (!m_BlockBefore.isNull() && BlockRect() != m_BlockBefore) {
        Push(m_Undo, m_PanelBefore);
        MarkModified(Single);
    }
    m_Band = m_BlockBefore = {};
}

void TPanelEditor::StepBlock(QPoint distance, bool isRepeat) {
    const QPoint corner = BlockRect().topLeft();
    PressBlock(corner);
    DragBlock(corner + distance);
    if (isRepeat) m_BlockBefore = {};
    ReleaseBlock();
}

// ---- The clipboard

void TPanelEditor::CopyBlock() {
    if (!HasBlock()) return;
    m_Clipboard = {{}, Panel.Pictures};
    QPoint corner(INT16_MAX, INT16_MAX);
    for (const PanelComponent &component : Panel.Components)
        if (component.InBlock) {
            m_Clipboard.Components.push_back(component);
            corner = {std::min<int>(corner.x(), component.X), std::min<int>(corner.y(), component.Y)};
        }
    for (PanelComponent &component : m_Clipboard.Components)
        component.MoveBy(-corner);
}

void TPanelEditor::CutBlock() {
    CopyBlock();
    DeleteBlock();
}

void TPanelEditor::DeleteBlock() {
    if (!HasBlock()) return;
    Push(m_Undo, Panel);
    MarkModified(Single);
    auto &components = Panel.Components;
    const auto selected = components.begin() + Panel.Selected;
    if (selected->InBlock)
        Panel.Selected = 0;
    else
        Panel.Selected -= int(std::count_if(components.begin(), selected, IsInBlock));
    std::erase_if(components, IsInBlock);
    CopySelectedLines();
}

TPanelEditor::TPaste TPanelEditor::PasteBlock() {
    if (!CanPaste()) return Nothing;
    auto &components = Panel.Components;
    const auto exists = [&](const PanelComponent &wanted) {
        return std::any_of(components.begin(), components.end(), [&](const PanelComponent &component) {
            return component.Position() == wanted.Position() && component.Pattern == wanted.Pattern;
        });
    };
    if (std::all_of(m_Clipboard.Components.begin(), m_Clipboard.Components.end(), exists)) return Duplicate;
    if (components.size() + m_Clipboard.Components.size() > TPanel::MaxComponents) return TooMany;
    BeforeChange();
    EndBlock();
    for (PanelComponent component : m_Clipboard.Components) {
        // The pictures may have other numbers in this panel.
        if (const TPicture *picture = m_Clipboard.Pictures.Find(component.Bitmap))
            component.Bitmap = int16_t(Panel.Pictures.Add(picture->Kind, picture->Bitmap));
        components.push_back(component);
    }
    CopySelectedLines();
    return Pasted;
}

// ---- Undo

void TPanelEditor::Push(THistory &history, const TPanel &panel) {
    if (history.size() == HistoryLength) history.pop_front();
    history.push_back(panel);
}

void TPanelEditor::BeforeChange(TChange change) {
    const bool isRepeat = change != Single && change == m_LastChange;
    if (CanUndo() && !(isRepeat && m_Undo.back().Selected == Panel.Selected)) Push(m_Undo, Panel);
    MarkModified(change);
}

void TPanelEditor::MarkModified(TChange change) {
    m_Redo.clear();
    m_LastChange = change;
    IsModified = true;
}

void TPanelEditor::Restore(THistory &from, THistory &to) {
    if (from.empty()) return;
    m_Band = m_BlockBefore = {};
    Push(to, Panel);
    Panel = std::move(from.back());
    from.pop_back();
    m_LastChange = Single;
    CopySelectedLines();
    IsModified = true;
}
