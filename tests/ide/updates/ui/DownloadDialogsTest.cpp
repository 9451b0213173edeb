#include "ide/texts/Multilanguage.h"
#include "ide/updates/ui/DlgQuery.h"
#include "ide/updates/ui/DlgWebUpdateList.h"
#include "tests/Printers.h"
#include "tests/ScriptedDialogs.h"
#include "tests/Windows.h"

#include <QPushButton>

TEST(DownloadDialogs, ReturnsTheUsersChoice) {
    TScriptedDialogs dialogs;
    TDlgQuery form;
    const auto saveAs = [&](const QStringList &files) {
        dialogs.AnswerFiles(files);
        form.ButSaveAs->click();
    };
    const auto show = [&](const std::function<void()> &act) {
        dialogs.OnForm("TDlgQuery", [&](QObject &) {
            act();
            return form.result();
        });
        form.ShowModal();
        return form.Choice;
    };
    form.FileName = "new.exe";
    EXPECT_EQ(show([&] { form.ButExecute->click(); }), TDlgQuery::Execute);
    EXPECT_EQ(show([&] { form.reject(); }), TDlgQuery::Nothing); // not the previous choice
    EXPECT_EQ(show([&] { saveAs({}); }), TDlgQuery::Cancelled);
    EXPECT_EQ(form.FileName, "new.exe");
    EXPECT_EQ(show([&] { saveAs({"/tmp/a.exe"}); }), TDlgQuery::Saved);
    EXPECT_EQ(form.FileName, "/tmp/a.exe");
    for (g_iLanguage = 0; g_iLanguage < 3; ++g_iLanguage)
        show([&] { SavePicture(form, "DownloadFile-" + QString::number(g_iLanguage)); });
    g_iLanguage = 0;
}
