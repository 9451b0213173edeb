#include "probelink/Devices.h"

#include "platform/IniFile.h"
#include "platform/Paths.h"

#include <QDir>
#include <QRegularExpression>

#include <fcntl.h>
#include <hidapi/hidapi.h>
#include <scsi/sg.h>
#include <sys/ioctl.h>
#include <unistd.h>

// The board on a USB port: a HID interface, and a removable disk that takes the maker's own SCSI commands.

namespace {

class TUsbHid : public THidDevice {
public:
    explicit TUsbHid(hid_device *device) : m_Device(device) {}
    ~TUsbHid() override { hid_close(m_Device); }

    bool Write(const THidReport &report) override {
        std::array<uint8_t, sizeof report + 1> withId{}; // the board's reports have no numbers: 0
        std::copy(report.begin(), report.end(), withId.begin() + 1);
        return hid_write(m_Device, withId.data(), withId.size()) == int(withId.size());
    }
    bool Read(uint8_t *report) override { // comes without the id
        return hid_read_timeout(m_Device, report, sizeof(THidReport), AnswerTime) == sizeof(THidReport);
    }

private:
    hid_device *m_Device;
};

class TScsiDrive : public TDriveDevice {
public:
    // Vendor commands are only let through on devices that are open for writing, too.
    explicit TScsiDrive(const QString &path)
        : m_File(::open(QFile::encodeName(path).constData(), O_RDWR | O_NONBLOCK | O_CLOEXEC)) {}
    ~TScsiDrive() override {
        if (IsOpen()) ::close(m_File);
    }
    bool IsOpen() const { return m_File >= 0; }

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
        request.timeout = AnswerTime;
        return ::ioctl(m_File, SG_IO, &request) == 0 && (request.info & SG_INFO_OK_MASK) == SG_INFO_OK;
    }

    int m_File;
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
    }

    const TBoardIdentity &Identity() const override { return m_Identity; }

    std::unique_ptr<THidDevice> OpenHidInterface() override {
        if (!m_Identity.VendorId || !m_Identity.ProductId) return {};
        hid_device *device = nullptr;
        hid_device_info *const all = hid_enumerate(m_Identity.VendorId, m_Identity.ProductId);
        for (const hid_device_info *info = all; info && !device; info = info->next)
            if (info->usage_page == 0xFFA0 && info->usage == 1) device = hid_open_path(info->path);
        hid_free_enumeration(all);
        return device ? std::make_unique<TUsbHid>(device) : nullptr;
    }

    std::unique_ptr<TDriveDevice> OpenDrive() override {
        for (int number = 0; number < 32; ++number) {
            auto drive = std::make_unique<TScsiDrive>(QString("/dev/sg%1").arg(number));
            if (drive->IsOpen() && IsBoardDrive(*drive, m_Identity.Signature)) return drive;
        }
        return {};
    }

private:
    TBoardIdentity m_Identity;
};

} // namespace

std::unique_ptr<TBoardDevices> UsbDevices() { return std::make_unique<TUsbDevices>(); }
