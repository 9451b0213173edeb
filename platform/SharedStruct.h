#pragma once

#include <QByteArray>

#include <cstdint>

// The content of a memory block through which the IDE and the LCD editor Pixmira exchange data.
struct _ShareData {
    std::uint32_t Length;
    char Data[512];
};

// A named block of memory that several programs of the same user share. The first program creates an empty
// block, the others open it. The content is lost when no program uses the block any longer.
template <class T> class TSharedStruct;

template <> class TSharedStruct<_ShareData> {
public:
    explicit TSharedStruct(const char *name) { Create(name); }
    ~TSharedStruct() { Close(); }
    TSharedStruct(const TSharedStruct &) = delete;
    TSharedStruct &operator=(const TSharedStruct &) = delete;

    int Create(const char *name); // returns 1 for success, otherwise 0
    void Close();
    _ShareData *GetData() const { return m_View; } // null if Create() has failed

    // Writes data into the block. Data that does not fit is cut off. Does nothing if Create() has failed.
    void Write(const void *data, std::size_t size);
    // Returns the data that was written last by any program. Returns nothing if Create() has failed.
    QByteArray Read() const;

private:
    _ShareData *m_View = nullptr;
    int m_File = -1;
};
