#pragma once

#include <QByteArray>

#include <cstdint>

// The memory of one named block that the IDE and the LCD pattern editor share.
struct _ShareData {
    std::uint32_t Length;
    char Data[512];
};

// A named block: whichever program comes first creates it, the other opens it. Only the same user may.
template <class T> class TSharedStruct;

template <> class TSharedStruct<_ShareData> {
public:
    explicit TSharedStruct(const char *name) { Create(name); }
    ~TSharedStruct() { Close(); }
    TSharedStruct(const TSharedStruct &) = delete;
    TSharedStruct &operator=(const TSharedStruct &) = delete;

    int Create(const char *name); // 1 when the block stands, else 0
    void Close();
    _ShareData *GetData() const { return m_View; } // none when creation failed

    void Write(const void *data, std::size_t size); // cut at the block's end; nothing without memory
    QByteArray Read() const;                        // what was written last; empty without memory

private:
    _ShareData *m_View = nullptr;
    int m_File = -1;
};
