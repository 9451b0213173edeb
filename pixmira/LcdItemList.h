#pragma once

#include "pixmira/LcdPanel.h"

#include <QAbstractTableModel>
#include <QPointer>
#include <QStyledItemDelegate>
#include <QTableView>

enum TLcdColumn { lcNo, lcCom, lcSeg, lcX, lcY, LcdColumns };

// The panel's items as a table model. It reads them directly from the panel instead of copying them.
class TLcdItemList : public QAbstractTableModel {
    Q_OBJECT
public:
    explicit TLcdItemList(TLcdPanel &panel) : m_Panel(panel) {}
    void Refresh(); // call this after each change to the panel

    int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : m_Rows; }
    int columnCount(const QModelIndex & = {}) const override { return LcdColumns; }
    QVariant headerData(int section, Qt::Orientation orientation, int role) const override;
    QVariant data(const QModelIndex &index, int role) const override;
    Qt::ItemFlags flags(const QModelIndex &index) const override;
    bool setData(const QModelIndex &index, const QVariant &value, int role) override;

signals:
    void Edited();

private:
    bool HasItem(const QModelIndex &index) const;

    TLcdPanel &m_Panel;
    int m_Rows = 0;
};

// Shows the items. Unlike in other tables, typing does not search for a row.
class TLcdItemTable : public QTableView {
public:
    void keyboardSearch(const QString &) override {}
};

// Creates the editors for the table's cells: a combo box with the chip's COM or SEG lines, or a text field
// for a coordinate. Each valid number is written to the panel immediately, while the user is still typing.
class TLcdItemEditor : public QStyledItemDelegate {
    Q_OBJECT
public:
    int m_ComCount = 0, m_SegCount = 0; // how many COM and SEG lines the chip has
    void Close();

    QWidget *createEditor(QWidget *parent, const QStyleOptionViewItem &option,
                          const QModelIndex &index) const override;
    void setEditorData(QWidget *editor, const QModelIndex &index) const override;
    void setModelData(QWidget *editor, QAbstractItemModel *model, const QModelIndex &index) const override;
    void destroyEditor(QWidget *editor, const QModelIndex &index) const override;

protected:
    bool eventFilter(QObject *editor, QEvent *event) override;

private:
    void Commit();

    mutable QPointer<QWidget> m_pEditor; // the editor of the open cell, or null
    mutable QVariant m_ValueBefore;      // the cell's number before the user changed it
    bool m_IsCommitting = false;         // Commit() is running, so setEditorData() must not replace the text
};
