#pragma once

#include <string>

// An open device file. Call Reserve() before you use it, because the device sends each answer to every
// program that has it open.
class TDeviceFile {
public:
    explicit TDeviceFile(const std::string &path);
    ~TDeviceFile();
    TDeviceFile(const TDeviceFile &) = delete;

    bool IsOpen() const { return m_File >= 0; }
    bool Reserve(); // returns false if another program has reserved the device
    int Number() const { return m_File; }

    // Returns the reason why the device could not be opened or reserved, as a message for the user. Returns
    // "" if there is no device.
    std::string ConnectionError() const;

private:
    std::string m_Path;
    int m_File, m_Error = 0;
};
