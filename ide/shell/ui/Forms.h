#pragma once

#include <QWidget>

#include <memory>
#include <vector>

// Creates every form of the IDE beside the main window and sets its global pointer. The forms live as long
// as the result.
std::vector<std::unique_ptr<QWidget>> CreateForms();
