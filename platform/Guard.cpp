#include "platform/Guard.h"

#include "platform/Dialogs.h"

void RunGuarded(const QString &where, const std::function<void()> &handler) {
    QString failure;
    try {
        return handler();
    } catch (const TReportedError &) {
        return;
    } catch (const std::exception &caught) {
        failure = QString::fromUtf8(caught.what());
    } catch (...) {
    }
    ShowMessageBox({}, "catch in " + where);
    ShowMessageBox({}, failure);
}
