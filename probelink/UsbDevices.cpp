#include "probelink/Devices.h"

#include "platform/IniFile.h"
#include "platform/Paths.h"

#include <QDir>
#include <QRegularExpression>

#include <fcntl.h>
#include <hidapi/hidapi.h>
#include <scsi/sg.h>
#include <sys/file.h>
#include <sys/ioctl.h>
#include <unistd.h>

// The board on a USB port: a HID interface, and a removable disk that takes the maker's own SCSI commands.

namespace {

// A device as a file. Only one program may use it: each gets the answers to all questions, also to those of
// another one.
class TDeviceFile {
public:
    explicit TDeviceFile(const char *path) : m_File(::open(path, O_RDWR | O_NONBLOCK | O_CLOEXEC)) {}
    ~TDeviceFile() {
        if (IsOpen()) ::close(m_File);
    }
    TDeviceFile(const TDeviceFile &) = delete;

    bool IsOpen() const { return m_File >= 0; }
    bool Reserve() const { return ::flock(m_File, LOCK_EX | LOCK_NB) == 0; }
    int Number() const { return m_File; }

private:
    int m_File;
};

class TUsbHid : public THidDevice {
public:
    explicit TUsbHid(const char *path)
        : m_File(path), m_Device(m_File.Reserve() ? hid_open_path(path) : nullptr) {}
    ~TUsbHid() override { hid_close(m_Device); }
    bool IsOpen() const { return m_Device; }

    bool Write(const THidReport &report) override {
        std::array<uint8_t, sizeof report + 1> withId{}; // the board's reports have no numbers: 0
        std::copy(report.begin(), report.end(), withId.begin() + 1);
        return hid_write(m_Device, withId.data(), withId.size()) == int(withId.size());
    }
    bool Read(uint8_t *report) override { // comes without the id
        return hid_read_timeout(m_Device, report, sizeof(THidReport), AnswerTime) == sizeof(THidReport);
    }

private:
    TDeviceFile m_File;
    hid_device *m_Device;
};

class TScsiDrive : public TDriveDevice {
public:
    // Vendor commands are only let through on devices that are open for writing, too.
    explicit TScsiDrive(const std::string &path) : m_File(path.c_str()) {}
    bool IsOpen() const { return m_File.IsOpen(); }
    bool Reserve() const { return m_File.Reserve(); }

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
    }

    const TBoardIdentity &Identity() const override { return m_Identity; }

    std::unique_ptr<THidDevice> OpenHidInterface() override {
        if (!m_Identity.VendorId || !m_Identity.ProductId) return {};
        std::unique_ptr<TUsbHid> hid;
        hid_device_info *const all = hid_enumerate(m_Identity.VendorId, m_Identity.ProductId);
        for (const hid_device_info *info = all; info && !(hid && hid->IsOpen()); info = info->next)
            if (info->usage_page == 0xFFA0 && info->usage == 1) hid = std::make_unique<TUsbHid>(info->path);
        hid_free_enumeration(all);
        return hid && hid->IsOpen() ? std::move(hid) : nullptr;
    }

    std::unique_ptr<TDriveDevice> OpenDrive() override {
        for (int number = 0; number < 32; ++number) {
            auto drive = std::make_unique<TScsiDrive>("/dev/sg" + std::to_string(number));
            if (drive->IsOpen() && IsBoardDrive(*drive, m_Identity.Signature) && drive->Reserve())
                return drive;
        }
        return {};
    }

private:
    TBoardIdentity m_Identity;
};

} // namespace

std::unique_ptr<TBoardDevices> UsbDevices() { return std::make_unique<TUsbDevices>(); }
