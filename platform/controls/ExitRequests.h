#pragma once

#include <functional>

class QWidget;

// Lets the user save his work if he logs out, closes the terminal in which he has started the program, or
// presses Ctrl+C there. Without this function, the program would end immediately, or would only ask when the
// desktop is already ending all programs. "prepare" asks whether to save, and may already close the window.
// If it returns false, or if a dialog is open, the program keeps running, and the user stays logged in.
void HandleExitRequests(QWidget &window, const std::function<bool()> &prepare);
