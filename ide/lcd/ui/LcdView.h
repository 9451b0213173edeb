#pragma once

class QString;
class TConfigObject;
struct TRamImages;

// The window that shows the chip's LCD: one of the panel library inside the IDE, or the pattern editor, a
// program of its own. It may be closed at any time; then nothing but Open has an effect.
class TLcdView {
public:
    virtual ~TLcdView() = default;

    virtual bool IsOpen() const = 0;
    virtual void Open(bool visible) = 0;
    virtual void SetProject(const TConfigObject &chip, const QString &folder) = 0;
    virtual void OpenFile(const QString &path) = 0;
    virtual void Show() = 0; // in front of the other windows; the keyboard stays where it is
    virtual void Hide() = 0;
    virtual void Close() = 0; // it may ask whether to save first

    // While a program runs it stays in front and shows the segments that are lit.
    virtual void StartDebug() = 0;
    virtual void Pause() = 0;    // the program stands: what it has lit stays to be seen
    virtual void EndDebug() = 0; // the whole panel can be drawn
    virtual void ShowMemory(const TRamImages &images) = 0; // after each stop
};
