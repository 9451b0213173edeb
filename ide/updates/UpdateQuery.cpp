#include "ide/updates/UpdateQuery.h"

#include "platform/IniFile.h"

static const char Section[] = "UpdateQuery";

static void Store(TIniFile &file, const QString &begin, bool noShow) {
    file.WriteString(Section, "UpdateDate", begin);
    file.WriteString(Section, "NoShow", noShow ? "TRUE" : "FALSE");
}

TUpdateQueryState ReadUpdateQueryState(const QString &settings, QDate today) {
    TIniFile file(settings);
    const QString stored = file.ReadString(Section, "UpdateDate");
    TUpdateQueryState state{false, file.ReadString(Section, "NoShow") == "TRUE"};
    QDate begin = stored.isEmpty() ? today : QDate::fromString(stored, Qt::ISODate);
    if (!begin.isValid()) { // the stored date is malformed: a new period begins at the next call
        state = {};
    } else {
        const qint64 days = begin.daysTo(today);
        state.IsDue = days >= 30;
        if (days >= 60) {
            begin = begin.addDays(30);
            state.IsSuppressed = false;
        }
    }
    Store(file, begin.toString(Qt::ISODate), state.IsSuppressed);
    return file.Save() ? state : TUpdateQueryState();
}

bool WriteUpdateQueryNoShow(const QString &settings, bool noShow) {
    TIniFile file(settings);
    Store(file, file.ReadString(Section, "UpdateDate"), noShow);
    return file.Save();
}
