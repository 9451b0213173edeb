#include "ide/editor/ui/Editor.h"

#include "ide/texts/Multilanguage.h"
#include "platform/Files.h"
#include "platform/controls/PlainToolTip.h"

#include <Qsci/qsciprinter.h>

#include <QDir>
#include <QFileInfo>
#include <QTabWidget>

#include <memory>

TEditor::TEditor(QTabWidget *pages) : TSynEdit(pages), m_pPages(pages) {
    connect(this, &TEditor::modificationChanged, this, &TEditor::ShowCaption);
}

TEditor *TEditor::Create(QTabWidget *pages, const QString &caption, const QString &fileName, bool load,
                         const QString &fontName, int fontSize, int tabWidth) {
    std::unique_ptr<TEditor> page(new TEditor(pages));
    if (load && !page->LoadFromFile(fileName)) return nullptr;
    page->m_bNeverSaved = !load;
    page->m_asFileName = fileName.isEmpty() ? caption : fileName;
    page->m_asCaption = caption;
    page->SetFontName(fontName);
    page->SetFontSize(fontSize ? fontSize : 10);
    page->setTabWidth(tabWidth ? tabWidth : 8);
    pages->setCurrentIndex(pages->addTab(page.get(), QString()));
    page->ShowCaption();
    return page.release(); // the page control owns the page now
}

bool TEditor::SaveToFile(const QString &path) {
    QString target = path.isEmpty() ? m_asFileName : path;
    if (!SaveCopy(target)) return false;
    const bool isOtherFile = target != m_asFileName && QFileInfo(target).canonicalFilePath() != m_asRealFile;
    if (isOtherFile && !m_bNeverSaved && !IsFileDeleted()) emit FileLeft();
    setModified(false);
    // Delete the empty file from CreatePlaceholder(), unless another program has written something into it.
    const bool isEmpty = QFileInfo(m_asPlaceholder).size() == 0;
    if (!m_asPlaceholder.isEmpty() && m_asPlaceholder != target && isEmpty) QFile::remove(m_asPlaceholder);
    m_asPlaceholder.clear();
    m_bNeverSaved = false;
    RememberFile(target, TFileChangeDetector(target, EncodeForFile().value_or(QByteArray())));
    if (target != m_asFileName) m_asFileName = m_asCaption = target;
    ShowCaption();
    return true;
}

TLineChanges TEditor::ChangesToFile() {
    const bool hasChanged = DetectFileChange();
    TLineChanges changes = ChangesToSaved();
    if (!hasChanged) return changes;
    const auto textOf = [](const QByteArray &content) {
        return DecodeText(content, g_iLanguage).Text.toUtf8();
    };
    const TLineChanges externalChanges =
        ChangesBetween(textOf(m_File.Content()), textOf(ReadFile(m_asFileName).value_or(m_File.Content())));
    changes.insert(changes.end(), externalChanges.begin(), externalChanges.end());
    return changes;
}

bool TEditor::CreatePlaceholder() {
    if (!WriteFile(m_asFileName, {})) return false;
    AdoptAsPlaceholder();
    return true;
}

void TEditor::AdoptAsPlaceholder() {
    m_asPlaceholder = m_asFileName;
    m_bNeverSaved = true;
}

bool TEditor::LoadFromFile(const QString &path) {
    constexpr qint64 largest = 1 << 28; // 256 MB; loading a file needs about ten times as much memory
    if (QFileInfo(path).size() > largest) return false;
    const TFileChangeDetector file(path); // created first, so that changes during loading are noticed
    const TBufferCoord caret = CaretXY();
    const int top = TopLine();
    if (!TSynEdit::LoadFromFile(path, g_iLanguage)) return false;
    RememberFile(path, file);
    const int line = CaretY(); // differs from caret.Line if the reload has moved the line
    SetCaretXY({caret.Char, line});
    SetTopLine(top + line - caret.Line);
    ShowCaption();
    return true;
}

void TEditor::Refresh() {
    if (IsModified()) return;
    const QString text = Text();
    if (LoadFromFile(m_asFileName) && Text() != text) ClearUndo();
}

void TEditor::RememberFile(const QString &path, const TFileChangeDetector &file) {
    m_asRealFile = QFileInfo(path).canonicalFilePath();
    m_File = file;
    m_bTextKept = false;
    m_iFileReloadCount = ReloadCount();
}

bool TEditor::DetectFileChange() {
    if (m_File.IsChanged()) {
        if (ReadFile(m_asFileName) != EncodeForFile()) return true;
        RememberFile(m_asFileName, TFileChangeDetector(m_asFileName));
        setModified(false);
    }
    m_bTextKept = false;
    return false;
}

bool TEditor::DetectSaveConflict() {
    if (DetectFileChange()) return true;
    return ReloadCount() < m_iFileReloadCount && !IsFileDeleted() && EncodeForFile() != m_File.Content();
}

bool TEditor::TakeFileChange() { return m_File.TakeNewVersion() && DetectSaveConflict(); }

void TEditor::KeepText() {
    m_bTextKept = DetectFileChange();
    ShowCaption();
}

bool TEditor::IsFileDeleted() const { return !m_bNeverSaved && !QFileInfo(m_asFileName).isFile(); }

void TEditor::SetFileName(const QString &fileName) {
    m_asFileName = fileName;
    ShowCaption();
}

void TEditor::SetCaption(const QString &caption) {
    m_asCaption = caption;
    ShowCaption();
}

void TEditor::ShowCaption() {
    QString text = m_asCaption;
    if (text.count('/') > 2) text = QStringLiteral("…/") + text.section('/', -2);
    if (accessibleName() != text) setAccessibleName(text); // screen readers announce each call
    text = (IsModified() ? "*" : "") + text.replace("&", "&&");
    int page = m_pPages->indexOf(this);
    if (m_pPages->tabText(page) != text) m_pPages->setTabText(page, text); // slow: it rearranges all tabs
    m_pPages->setTabToolTip(page,
                            m_bNeverSaved ? QString() : PlainToolTip(QDir::toNativeSeparators(m_asFileName)));
}

void TEditor::SetSelText(const QString &text) {
    if (CanCut()) TSynEdit::SetSelText(text);
}

QString TEditor::GetSelectedOrCaretWord() const {
    QString selected = selectedText();
    return selected.isEmpty() ? WordAtCaret() : selected;
}

bool TEditor::Print(QsciPrinter &printer) { return printer.printRange(this); }
