#include "probelink/DeviceFile.h"
#include "probelink/Devices.h"

#include "platform/IniFile.h"
#include "platform/Paths.h"

#include <QDir>
#include <QFileInfo>
#include <QRegularExpression>

#include <hidapi/hidapi.h>
#include <scsi/sg.h>
#include <sys/ioctl.h>

// The devices of a real board: a HID interface, and a removable drive that accepts vendor-specific SCSI
// commands.

namespace {

class TUsbHid : public THidDevice {
public:
    explicit TUsbHid(const char *path)
        : m_File(path), m_Device(m_File.Reserve() ? hid_open_path(path) : nullptr) {}
    ~TUsbHid() override { hid_close(m_Device); }
    bool IsOpen() const { return m_Device; }
    std::string ConnectionError() const { return m_File.ConnectionError(); }

    bool Write(const THidReport &report) override {
        std::array<uint8_t, sizeof report + 1> withId{}; // the first byte is the report ID 0
        std::copy(report.begin(), report.end(), withId.begin() + 1);
        return hid_write(m_Device, withId.data(), withId.size()) == int(withId.size());
    }
    bool Read(uint8_t *report) override { // the received report has no report ID
        return hid_read_timeout(m_Device, report, sizeof(THidReport), AnswerTime) == sizeof(THidReport);
    }

private:
    TDeviceFile m_File;
    hid_device *m_Device;
};

class TScsiDrive : public TDriveDevice {
public:
    explicit TScsiDrive(const std::string &path) : m_File(path) {}
    bool IsOpen() const { return m_File.IsOpen(); }
    bool Reserve() { return m_File.Reserve(); }
    std::string ConnectionError() const { return m_File.ConnectionError(); }

    bool Send(const TDriveCommand &command, const uint8_t *data, size_t length) override {
        return PassThrough(command, const_cast<uint8_t *>(data), length, SG_DXFER_TO_DEV);
    }
    bool Fetch(const TDriveCommand &command, uint8_t *data, size_t length) override {
        return PassThrough(command, data, length, SG_DXFER_FROM_DEV);
    }

private:
    bool PassThrough(TDriveCommand command, uint8_t *data, size_t length, int direction) {
        sg_io_hdr_t request{};
        request.interface_id = 'S';
        request.dxfer_direction = direction;
        request.cmd_len = command.size();
        request.cmdp = command.data();
        request.dxfer_len = length;
        request.dxferp = data;
        request.timeout = direction == SG_DXFER_TO_DEV ? 5 * AnswerTime : AnswerTime;
        return ::ioctl(m_File.Number(), SG_IO, &request) == 0 &&
               (request.info & SG_INFO_OK_MASK) == SG_INFO_OK;
    }

    TDeviceFile m_File;
};

class TUsbDevices : public TBoardDevices {
public:
    TUsbDevices() {
        const TIniFile settings(ProgramFolder() + "Probelink.ini");
        m_Identity.VendorId = settings.ReadString("Board", "VendorId").toUShort(nullptr, 16);
        m_Identity.ProductId = settings.ReadString("Board", "ProductId").toUShort(nullptr, 16);
        m_Identity.Signature = settings.ReadString("Board", "Signature").toStdString();
        m_Identity.ConfigurationFile = "zentra.bit";
        static const QRegularExpression blanks("\\s+");
        const QStringList bytes = settings.ReadString("Board", "GuardBytes").split(blanks);
        for (int i = 0; i < std::min<int>(bytes.size(), m_Identity.GuardBytes.size()); ++i)
            m_Identity.GuardBytes[i] = bytes[i].toUInt(nullptr, 16);
        if (!m_Identity.VendorId || !m_Identity.ProductId || m_Identity.Signature.empty())
            ConnectionError =
                "To use an emulator board, enter its values in Probelink.ini in the program folder.";
    }

    const TBoardIdentity &Identity() const override { return m_Identity; }

    std::unique_ptr<THidDevice> OpenHidInterface() override {
        if (!m_Identity.VendorId || !m_Identity.ProductId) return {};
        std::unique_ptr<TUsbHid> hid;
        hid_device_info *const all = hid_enumerate(m_Identity.VendorId, m_Identity.ProductId);
        for (const hid_device_info *info = all; info && !(hid && hid->IsOpen()); info = info->next)
            if (info->usage_page == 0xFFA0 && info->usage == 1) hid = std::make_unique<TUsbHid>(info->path);
        hid_free_enumeration(all);
        if (hid && hid->IsOpen()) return hid;
        if (hid) ConnectionError = hid->ConnectionError();
        return {};
    }

    std::unique_ptr<TDriveDevice> OpenDrive() override {
        for (int number = 0; number < 32; ++number) {
            const std::string name = "sg" + std::to_string(number);
            auto drive = std::make_unique<TScsiDrive>("/dev/" + name);
            if (drive->IsOpen() && IsBoardDrive(*drive, m_Identity.Signature) && drive->Reserve()) {
                ConnectionError.clear();
                return drive;
            }
            const QFileInfo device(QString::fromStdString("/sys/class/scsi_generic/" + name));
            if (device.canonicalFilePath().contains("/usb") && !drive->ConnectionError().empty())
                ConnectionError = drive->ConnectionError(); // do not report the computer's internal disks
        }
        return {};
    }

private:
    TBoardIdentity m_Identity;
};

} // namespace

std::unique_ptr<TBoardDevices> UsbDevices() { return std::make_unique<TUsbDevices>(); }
