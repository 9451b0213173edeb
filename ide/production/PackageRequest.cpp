#include "ide/production/PackageRequest.h"

QString TPackageRequest::TChoice::Marked() const {
    QStringList lines;
    for (int i = 0; i < Texts.size(); ++i)
        lines << (i == Index ? u'\u25A0' : u'\u25A1') + Texts[i];
    return lines.join('\n');
}

QString TPackageRequest::Error() const {
    const struct {
        const QString &Text;
        const char *Error;
    } required[] = {{PackageType, "Please input Package Type."},
                    {Customer, "Please input Customer Name."},
                    {WriteAmount, "Please input Write Amount."},
                    {Contact, "Please input Contact Person (Customer)."},
                    {Telephone, "Please input Contact Number (Customer)."},
                    {CheckSum, "Please input Check Sum."}};
    for (const auto &[text, error] : required)
        if (text.isEmpty()) return error;

    if (SerialNumbers && (SerialNumbers->Length.isEmpty() || SerialNumbers->StartAddress.isEmpty() ||
                          SerialNumbers->First.isEmpty() || SerialNumbers->Amount.isEmpty()))
        return "Please input Serial Number Programming.";
    if (ConfigProtectValue != -1 && ConfigProtectValue != 1 - Protection.Index)
        return "Please check the protect value between system config and protection option";
    if (ConfigReuseValue != -1 && ConfigReuseValue != 1 - Writing.Index)
        return "Please check the TTP value between system config and TTP option.";
    if (ConfigReuseValue == -1 && Writing.Index == 1)
        return "Please check the TTP value while there is no REUSE item in system config.";
    return {};
}

static QString TextOf(const std::optional<TPackageRequest::TSerialNumbers> &numbers) {
    if (!numbers) return "N/A";
    return "S/N Length(Hex):" + numbers->Length + "\nS/N Start Address(Hex):" + numbers->StartAddress +
           "\nStart Serial No(Hex):" + numbers->First + "\nS/N Amount(Hex):" + numbers->Amount +
           "\nDirection(MSB in):" + (numbers->IsMsbInLowByte ? "Low Byte" : "High Byte");
}

QList<TCellText> TPackageRequest::Cells() const {
    return {{1, 2, ChipName},
            {1, 4, PackageType},
            {2, 2, Customer},
            {2, 4, Contact},
            {2, 6, Telephone},
            {3, 2, FileName},
            {3, 4, Writing.Marked()},
            {3, 6, Application},
            {4, 2, WriteAmount},
            {4, 4, CheckSum},
            {4, 6, Protection.Marked()},
            {5, 2, ConfigOptions.isEmpty() ? "" : ConfigOptions + "\n"},
            {6, 2, TextOf(SerialNumbers)}};
}

QString PackageRequestTemplate(quint32 language, bool isOwnBrand) {
    static const char *const names[][2] = {
        {"PackageRequestFormTemplate_XKV_EV.doc", "PackageRequestFormTemplate_EV.doc"},
        {"PackageRequestFormTemplate_XKV_SV.doc", "PackageRequestFormTemplate_SV.doc"},
        {"PackageRequestFormTemplate_CV.doc", "PackageRequestFormTemplate_CV.doc"}};
    return language < std::size(names) ? names[language][isOwnBrand] : "";
}
