#pragma once

class QString;
class TConfigObject;
struct TRamImages;

// An LCD editor, which also shows the lit segments while a program is debugged. There are two: Segmira
// inside the IDE (TPanelLibrary), and the separate program Pixmira (TPixmiraLink). Only Open() opens the
// editor; call it before SetProject() and OpenFile().
class TLcdView {
public:
    virtual ~TLcdView() = default;

    virtual bool IsOpen() const = 0;
    virtual void Open(bool visible) = 0;
    virtual void SetProject(const TConfigObject &chip, const QString &folder) = 0; // folder: of the project
    virtual void OpenFile(const QString &path) = 0;
    virtual void Show() = 0; // brings the editor to the front without moving the keyboard focus
    virtual void Hide() = 0;
    virtual void Close() = 0; // the editor may ask the user whether to save the panel

    // The debug display: the editor stays on top of other windows and shows only the lit segments.
    virtual void StartDebug() = 0;
    virtual void Pause() = 0;    // for a pause or a question of the IDE: the lit segments stay visible
    virtual void EndDebug() = 0; // the user can edit the whole panel again
    virtual void ShowMemory(const TRamImages &images) = 0; // call this after each stop
};
