#include "ide/editor/ui/CodeCompletion.h"

#include "ide/editor/ui/Editor.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/texts/Multilanguage.h"
#include "platform/Files.h"
#include "platform/Paths.h"
#include "platform/controls/SynCompletionProposal.h"

static std::optional<QStringList> KeyWords(const QString &name) {
    return ReadLines(FindFile(ProgramFolder() + name), g_iLanguage);
}

// If there is no word list for the chip, the words of the previous chip remain.
void TCodeCompletion::LoadCodeCompletionKeyWords() {
    QString chip;
    if (const auto &project = m_Window.Current.Project; project)
        chip = "_" + project->m_ChipType + (project->m_Compiler == "PICC" ? "_C" : "");
    TSynCompletionProposal &assembler = *m_Window.SynCompletionProposal_ASM,
                           &c = *m_Window.SynCompletionProposal_C;
    if (auto words = KeyWords("KeyWords/ASMCodeCompletionKeyWords" + chip + ".kws")) {
        assembler.SetItemList(*words);
        c.SetItemList(*words);
    }
    if (auto words = KeyWords("CCodeCompletionKeyWords.kws")) c.SetItemList(c.ItemList() + *words);
}

void TCodeCompletion::AttachCodeCompletion(TEditor &editor) {
    if (!m_Window.Settings.m_bCodeCompletion) return;
    const QString extension = ExtensionOf(editor.GetFileName()).toLower();
    const auto attach = [&](TSynCompletionProposal &list, const QStringList &extensions) {
        if (extensions.contains(extension))
            list.AddEditor(&editor);
        else
            list.RemoveEditor(&editor);
    };
    attach(*m_Window.SynCompletionProposal_ASM, {".asm", ".inc"});
    attach(*m_Window.SynCompletionProposal_C, {".c", ".h"});
}

void TCodeCompletion::AttachCodeCompletion() {
    for (TEditor *editor : m_Window.Pages.Editors())
        AttachCodeCompletion(*editor);
}

void TCodeCompletion::DetachCodeCompletion() {
    for (TSynCompletionProposal *list :
         {m_Window.SynCompletionProposal_ASM, m_Window.SynCompletionProposal_C})
        while (list->EditorsCount())
            list->RemoveEditor(list->Editor(0));
}
