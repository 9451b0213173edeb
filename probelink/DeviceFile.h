#pragma once

#include <string>

// A device as a file. Only one program may use it: each gets the answers to all questions, also to those of
// another one.
class TDeviceFile {
public:
    explicit TDeviceFile(const std::string &path);
    ~TDeviceFile();
    TDeviceFile(const TDeviceFile &) = delete;

    bool IsOpen() const { return m_File >= 0; }
    bool Reserve();
    int Number() const { return m_File; }
    std::string ConnectionError() const; // why it could not be opened or reserved; "" when it is not there

private:
    std::string m_Path;
    int m_File, m_Error = 0;
};
