#pragma once

#include "pixmira/LcdPanel.h"

#include <QAbstractTableModel>
#include <QPointer>
#include <QStyledItemDelegate>
#include <QTableView>

enum TLcdColumn { lcNo, lcCom, lcSeg, lcX, lcY, LcdColumns };

// The panel's items as a table that reads them where they are, however many there are.
class TLcdItemList : public QAbstractTableModel {
    Q_OBJECT
public:
    explicit TLcdItemList(TLcdPanel &panel) : m_Panel(panel) {}
    void Refresh(); // after each change of the panel

    int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : m_Rows; }
    int columnCount(const QModelIndex & = {}) const override { return LcdColumns; }
    QVariant headerData(int section, Qt::Orientation orientation, int role) const override;
    QVariant data(const QModelIndex &index, int role) const override;
    Qt::ItemFlags flags(const QModelIndex &index) const override;
    bool setData(const QModelIndex &index, const QVariant &value, int role) override;

signals:
    void Edited();

private:
    bool IsThere(const QModelIndex &index) const;

    TLcdPanel &m_Panel;
    int m_Rows = 0;
};

// What is typed outside an open cell looks for no row.
class TLcdItemTable : public QTableView {
public:
    void keyboardSearch(const QString &) override {}
};

// Lines are chosen from those that the chip has, places are typed; both hold at once.
class TLcdItemEditor : public QStyledItemDelegate {
    Q_OBJECT
public:
    int m_ComCount = 0, m_SegCount = 0;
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

    mutable QPointer<QWidget> m_pEditor; // of the open cell
    mutable QVariant m_Before;           // what the cell held
    bool m_IsCommitting = false;         // what is being typed
};
