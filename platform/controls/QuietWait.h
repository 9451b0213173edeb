#pragma once

// Repaints the windows while a command waits for a tool or a board transfer. Keys, clicks, timers and
// messages from other programs are handled after the command has returned to the event loop. Anything that
// the user drops on a window is refused.
void PaintWindows();
