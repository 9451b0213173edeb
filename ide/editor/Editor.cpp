#include "ide/editor/Editor.h"

#include "ide/texts/Multilanguage.h"
#include "platform/Files.h"

#include <Qsci/qsciprinter.h>

#include <QDateTime>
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
    return page.release(); // the page control owns it now
}

bool TEditor::SaveToFile(const QString &path) {
    QString target = path.isEmpty() ? m_asFileName : path;
    if (!SaveCopy(target)) return false;
    const bool isOther = target != m_asFileName && QFileInfo(target).canonicalFilePath() != m_asRealFile;
    if (isOther && !m_bNeverSaved && !IsFileGone()) emit FileLeft();
    setModified(false);
    const bool isEmpty = QFileInfo(m_asPlaceholder).size() == 0; // else somebody has written into it
    if (!m_asPlaceholder.isEmpty() && m_asPlaceholder != target && isEmpty) QFile::remove(m_asPlaceholder);
    m_asPlaceholder.clear();
    m_bNeverSaved = false;
    NoteFile(target, FileAge(target));
    if (target != m_asFileName) m_asFileName = m_asCaption = target;
    ShowCaption();
    return true;
}

TLineChanges TEditor::ChangesToFile() {
    const auto content = HasFileChanged() ? ReadFile(m_asFileName) : std::nullopt;
    TLineChanges changes = ChangesToSaved();
    if (content && m_FileContent) // another program has written it
        std::ranges::copy(ChangesBetween(DecodeText(*m_FileContent, g_iLanguage).Text.toUtf8(),
                                         DecodeText(*content, g_iLanguage).Text.toUtf8()),
                          std::back_inserter(changes));
    return changes;
}

bool TEditor::CreatePlaceholder() {
    if (!WriteFile(m_asFileName, {})) return false;
    TakeAsPlaceholder();
    return true;
}

void TEditor::TakeAsPlaceholder() {
    m_asPlaceholder = m_asFileName;
    m_bNeverSaved = true;
}

bool TEditor::LoadFromFile(const QString &path) {
    qint64 age = FileAge(path); // before the reading: a change during it is noticed afterwards
    const TBufferCoord caret = CaretXY();
    const int top = TopLine();
    if (!TSynEdit::LoadFromFile(path, g_iLanguage)) return false;
    NoteFile(path, age);
    const int line = CaretY(); // it has moved with the text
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

void TEditor::NoteFile(const QString &path, qint64 age) {
    m_asRealFile = QFileInfo(path).canonicalFilePath();
    m_iFileAge = age;
    m_iDeclinedFileAge = -1;
    m_FileContent = Encoded();
    m_iFileReadings = ReadingCount();
}

bool TEditor::HasFileChanged() {
    const qint64 age = FileAge(m_asFileName);
    if (m_iFileAge < 0 || age <= 0 || age == m_iFileAge) return false;
    const auto content = ReadFile(m_asFileName);
    const bool isTyped = content == Encoded();
    if (!content || (content != m_FileContent && !isTyped)) return true;
    if (isTyped) {
        setModified(false);
        m_iFileReadings = ReadingCount();
    }
    m_iFileAge = age;
    m_iDeclinedFileAge = -1;
    m_FileContent = content;
    ShowCaption();
    return false;
}

bool TEditor::LacksTextOfOthers() {
    if (HasFileChanged()) return true;
    return ReadingCount() < m_iFileReadings && !IsFileGone() && Encoded() != m_FileContent;
}

// No version has the age 0: the file's counts as a new one.
void TEditor::OfferFileAgain() {
    const bool wasDeclined = m_iDeclinedFileAge != -1;
    (wasDeclined ? m_iDeclinedFileAge : m_iFileAge) = 0;
}

bool TEditor::IsFileGone() const { return !m_bNeverSaved && FileAge(m_asFileName) == -1; }

qint64 TEditor::FileAge(const QString &path) {
    QFileInfo file(path);
    return file.isFile() ? file.lastModified().toMSecsSinceEpoch() : -1;
}

void TEditor::SetFileName(const QString &fileName) {
    m_asFileName = fileName;
    ShowCaption();
}

void TEditor::SetCaption(const QString &caption) {
    m_asCaption = caption;
    ShowCaption();
}

void TEditor::SetDeclinedFileAge(qint64 age) {
    m_iDeclinedFileAge = age;
    ShowCaption();
}

void TEditor::ShowCaption() {
    QString text = m_asCaption;
    if (text.count('/') > 2) text = QStringLiteral("…/") + text.section('/', -2);
    if (accessibleName() != text) setAccessibleName(text); // each time it is told anew
    text = (IsModified() ? "*" : "") + text.replace("&", "&&");
    int page = m_pPages->indexOf(this);
    if (m_pPages->tabText(page) != text) m_pPages->setTabText(page, text); // it arranges all tabs anew
    m_pPages->setTabToolTip(page, m_bNeverSaved ? QString() : QDir::toNativeSeparators(m_asFileName));
}

void TEditor::SetSelText(const QString &text) {
    if (CanCut()) TSynEdit::SetSelText(text);
}

QString TEditor::GetSelectedOrCaretWord() const {
    QString selected = selectedText();
    return selected.isEmpty() ? WordAtCaret() : selected;
}

bool TEditor::Print(QsciPrinter &printer) { return printer.printRange(this); }
