#pragma once

// Lets the windows paint while a command waits for something outside. Keys, clicks, timers and other programs
// wait until the command is done; what somebody drags onto a window is refused.
void PaintWindows();
