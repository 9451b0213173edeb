#pragma once

#include "platform/controls/Form.h"

class QLineEdit;

// Asks the user for the grid to which new components snap.
class TGridWindow : public TForm {
    Q_OBJECT
public:
    explicit TGridWindow(QSize grid);
    QSize Grid() const;

private:
    QLineEdit *m_pWidth, *m_pHeight;
};
