#pragma once

class QString;
class TConfigObject;
struct TRamImages;

// An LCD editor, which also shows the lit segments while a program is being debugged. There are two editors:
// Segmira is built into the IDE as a library (see TPanelLibrary), and Pixmira is a separate program (see
// TPixmiraLink). Call Open() before SetProject() and OpenFile(), because these functions do not open the
// editor.
class TLcdView {
public:
    virtual ~TLcdView() = default;

    virtual bool IsOpen() const = 0;
    virtual void Open(bool visible) = 0;
    // Passes the project's chip and folder to the editor.
    virtual void SetProject(const TConfigObject &chip, const QString &folder) = 0;
    virtual void OpenFile(const QString &path) = 0;
    virtual void Show() = 0; // brings the editor to the front without moving the keyboard focus
    virtual void Hide() = 0;
    virtual void Close() = 0; // the editor may ask the user whether to save the panel

    // The debug display: the editor stays on top of other windows and shows only the lit segments.
    virtual void StartDebug() = 0;
    // Call this when the program is paused, or before the IDE asks a question. The lit segments stay visible.
    virtual void Pause() = 0;
    virtual void EndDebug() = 0;                           // lets the user edit the whole panel again
    virtual void ShowMemory(const TRamImages &images) = 0; // call this after each stop
};
