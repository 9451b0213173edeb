#pragma once

// Repaints the windows. A command calls this repeatedly while it waits, for example for the board or a
// compiler. Key presses, clicks, timers and messages from other programs are only handled after the command
// has finished. Anything that the user drags onto a window in the meantime is refused.
void PaintWindows();
