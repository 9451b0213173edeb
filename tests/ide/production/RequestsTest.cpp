#include "ide/chip/ChipProperty.h"
#include "ide/production/PackageRequest.h"
#include "ide/production/QtpRequest.h"
#include "tests/ide/ProgramFolder.h"

#include <functional>

namespace {

QString Cell(const QList<TCellText> &cells, int row, int column) {
    for (const TCellText &cell : cells)
        if (cell.Row == row && cell.Column == column) return cell.Text;
    return "(as in the form)";
}

TPackageRequest Complete() {
    TPackageRequest request;
    request.PackageType = request.Customer = request.WriteAmount = request.Contact = request.Telephone = " ";
    request.CheckSum = "3456H";
    request.Writing.Texts = {" 1st", " 2nd"};
    return request;
}

TEST(PackageRequest, ReportsMissingAndContradictoryInput) {
    EXPECT_EQ(Complete().Error(), "");
    const struct {
        std::function<void(TPackageRequest &)> Change;
        const char *Error;
    } cases[] = {
        {[](auto &r) { r.PackageType = r.CheckSum = ""; }, "Please input Package Type."},
        {[](auto &r) { r.CheckSum = ""; }, "Please input Check Sum."},
        {[](auto &r) {
             r.SerialNumbers = {"1", "2", "", "4"};
         },
         "Please input Serial Number Programming."},
        {[](auto &r) { r.Protection.Index = 1; },
         "Please check the protect value between system config and protection option"},
        {[](auto &r) { r.ConfigProtectValue = -1, r.Protection.Index = 1; }, ""},
        {[](auto &r) { r.ConfigReuseValue = 0; },
         "Please check the TTP value between system config and TTP option."},
        {[](auto &r) { r.ConfigReuseValue = 0, r.Writing.Index = 1; }, ""},
        {[](auto &r) { r.ConfigReuseValue = -1; }, ""},
        {[](auto &r) { r.ConfigReuseValue = -1, r.Writing.Index = 1; },
         "Please check the TTP value while there is no REUSE item in system config."},
    };
    for (const auto &[change, error] : cases) {
        TPackageRequest request = Complete();
        change(request);
        EXPECT_EQ(request.Error(), error);
    }
}

TEST(PackageRequest, MarksTheChoices) {
    TPackageRequest request = Complete();
    request.Writing.Index = 1;
    EXPECT_EQ(Cell(request.Cells(), 3, 4), "□ 1st\n■ 2nd");
    EXPECT_EQ(Cell(request.Cells(), 6, 2), "N/A");
    request.SerialNumbers = {"1", "2", "3", "4", false};
    EXPECT_EQ(Cell(request.Cells(), 6, 2),
              "S/N Length(Hex):1\nS/N Start Address(Hex):2\nStart Serial No(Hex):3\n"
              "S/N Amount(Hex):4\nDirection(MSB in):High Byte");
}

TEST(PackageRequest, HasAFormForEachLanguageAndBrand) {
    for (quint32 language : {0, 1, 2})
        for (bool isOwn : {false, true})
            EXPECT_TRUE(QFile::exists(PROGRAM_FOLDER "/" + PackageRequestTemplate(language, isOwn)));
    EXPECT_EQ(PackageRequestTemplate(3, true), "");
}

TEST(QtpRequest, AcceptsFrequencies) {
    _QtpFormData data;
    data.Image.HexFile = "/a.b/fw.hex";
    for (const char *good : {"Default", " DEFAULT ", "4", "4.5", "12.", "", " "}) {
        data.WorkFrequ = good;
        EXPECT_EQ(data.Error(), "") << good;
    }
    for (const char *bad : {"4 MHz", "4,5"}) {
        data.WorkFrequ = bad;
        EXPECT_EQ(data.Error(), "Working frequence is not a valid value !") << bad;
    }
    EXPECT_EQ(data.DocumentPath(), "/a.b/fw_QTP.docx");
    data.WorkFrequ = data.Image.HexFile = "";
    EXPECT_EQ(data.Error(), "Error! no file had been selected !");
}

TEST(QtpRequest, KeepsTheFormsTextForEmptyLists) {
    _QtpFormData data;
    for (int row : {4, 9, 11})
        EXPECT_EQ(Cell(data.Cells(), row, 1), "(as in the form)");
    EXPECT_EQ(Cell(data.Cells(), 7, 5), "");
    data.DiceTray = "a\nb";
    data.Image.IsProtected = true;
    EXPECT_EQ(Cell(data.Cells(), 4, 1), "Label on dice tray:\na\nb\n");
    EXPECT_EQ(Cell(data.Cells(), 7, 5), "V");
}

TEST(QtpRequest, BlankImageDependsOnTheTypeOfChip) {
    TConfigObject chip;
    chip.ConfigBits = {
        {.Name = "PROTECT", .StartBit = 13, .BitCount = 1, .Note = {}, .Options = {{"Off", 0}, {"On", 1}}},
        {.Name = "IRCF", .StartBit = 0, .BitCount = 1, .Note = {}, .Options = {{"0", 0}, {"1", 1}}}};
    const struct {
        const char *Name;
        int IdLength, Config;
        const char *Line;
    } cases[] = {{"Corvo07", 16, 0, "[ PROTECT ] : Off"},
                 {"Corvo01", 4, 0xFFFF, "[ PROTECT ] : On"},
                 {"TP01", 16, 0xFFFF, "[ PROTECT ] : On"},
                 {"TV57P1", 32, 0xFFFF, "[ PROTECT ] : On"}};
    for (const auto &[name, length, config, line] : cases) {
        chip.ChipName = name;
        chip.DeviceIDLength = length;
        EXPECT_EQ(BlankConfigValue(chip), config) << name;
        const TQtpImage image = BlankQtpImage("a.hex", "1234", chip);
        EXPECT_EQ(image.SystemConfig, QStringList(line));
        EXPECT_FALSE(image.IsProtected);
    }
}

} // namespace
