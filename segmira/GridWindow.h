#pragma once

#include "platform/controls/Form.h"

class QLineEdit;

// Asks for the grid that new components snap to.
class TGridWindow : public TForm {
    Q_OBJECT
public:
    explicit TGridWindow(QSize grid);
    QSize Grid() const;

private:
    QLineEdit *m_pWidth, *m_pHeight;
};
