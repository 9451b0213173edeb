#pragma once

// Repaints the windows while a command waits, for example for the board or a compiler. Key presses, clicks,
// timers and messages from other programs are not handled before the command has finished. If the user drags
// something onto a window, it is refused.
void PaintWindows();
