#pragma once

#include <QWidget>

#include <memory>
#include <vector>

// Creates all forms of the IDE except the main window, and sets their global pointers. The forms are deleted
// together with the returned vector.
std::vector<std::unique_ptr<QWidget>> CreateForms();
