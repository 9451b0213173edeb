#include "platform/controls/VirtualStringTree.h"
#include "tests/Printers.h"
#include "tests/TreeText.h"

#include <QAbstractItemModelTester>
#include <QElapsedTimer>
#include <QHeaderView>
#include <QLineEdit>
#include <QMimeData>
#include <QScrollBar>
#include <QTest>

namespace {

struct TRecord {
    QString Name;
    int Value = 0;
};

class TTreeWithPublicDropEvent : public TVirtualStringTree {
public:
    using TVirtualStringTree::dropEvent; // called directly, because a test cannot drag with the mouse
};

class VirtualStringTree : public testing::Test {
protected:
    VirtualStringTree() {
        const auto number = [](const TRecord &record) { return QString::number(record.Value); };
        Tree.Nodes.SetColumns<TRecord>({{"Name", &TRecord::Name}, {"Value", number}});
        Tree.resize(300, 200);
        Tree.show();
    }
    TVirtualNode *Add(TVirtualNode *parent, const QString &name) {
        return Tree.Nodes.Add(parent, TRecord{name});
    }
    void Click(TVirtualNode *node, int column) {
        QTest::mouseClick(Tree.viewport(), Qt::LeftButton, {},
                          Tree.visualRect(Tree.Nodes.IndexOf(node, column)).center());
    }
    TTreeWithPublicDropEvent Tree;
};

} // namespace

TEST_F(VirtualStringTree, CopyInAnEmptyListDoesNothing) {
    Tree.setFocus();
    QTest::keyClick(&Tree, Qt::Key_C, Qt::ControlModifier);
    Tree.Nodes.OnNewText = [](TVirtualNode &, int, const QString &) {};
    EXPECT_FALSE(Tree.Nodes.setData({}, "x", Qt::EditRole));
}

TEST_F(VirtualStringTree, NodesStayValidWhenOthersChange) {
    QAbstractItemModelTester tester(&Tree.Nodes, QAbstractItemModelTester::FailureReportingMode::Fatal);
    TVirtualNode *a = Add(nullptr, "A"), *b = Add(nullptr, "B"), *c = Add(nullptr, "C");
    Add(b, "B1");
    TVirtualNode *b2 = Add(b, "B2");
    Tree.Nodes.FullExpand();
    Tree.Focus(b2, 1);
    Tree.Nodes.MoveBefore(c, a);
    EXPECT_EQ(TreeText(Tree.Nodes), QStringList({"C|0", "A|0", "B|0", "  B1|0", "  B2|0"}));
    Tree.Nodes.MoveBefore(c, b);
    Tree.Nodes.Delete(a);
    EXPECT_EQ(TreeText(Tree.Nodes), QStringList({"C|0", "B|0", "  B1|0", "  B2|0"}));
    EXPECT_EQ(Tree.FocusedNode(), b2);
    EXPECT_TRUE(Tree.IsExpanded(b));

    QStringList order;
    for (TVirtualNode *node = Tree.Nodes.First(); node; node = node->Next())
        order << node->Data<TRecord>().Name;
    EXPECT_EQ(order, QStringList({"C", "B", "B1", "B2"}));

    Tree.Nodes.Delete(b);
    EXPECT_EQ(TreeText(Tree.Nodes), QStringList("C|0"));
    Tree.Nodes.Clear();
    EXPECT_EQ(Tree.FocusedNode(), nullptr);
}

TEST_F(VirtualStringTree, SecondClickAndReturnStartEditing) {
    TVirtualNode *a = Add(nullptr, "A"), *b = Add(nullptr, "B");
    Add(nullptr, "C");
    Tree.CanEdit = [&](const TVirtualNode &node, int column) { return column == 1 && node.Index() < 2; };
    Tree.OnCreateEditor = [](QWidget *parent, const TVirtualNode &, int) {
        auto *editor = new QLineEdit(parent);
        editor->setMaxLength(2);
        return editor;
    };
    Tree.Nodes.OnNewText = [](TVirtualNode &node, int, const QString &text) {
        node.Data<TRecord>().Value = text.toInt();
    };
    const auto editor = [&] { return Tree.viewport()->findChild<QLineEdit *>(); };
    Click(a, 1);
    EXPECT_FALSE(editor());
    Click(b, 1);
    EXPECT_FALSE(editor());
    QTest::qWait(QApplication::doubleClickInterval() + 1);
    Click(b, 1);
    ASSERT_TRUE(editor());
    const auto type = [&](const char *text, Qt::Key key) {
        QTest::keyClicks(editor(), text);
        QTest::keyClick(editor(), key);
        QApplication::sendPostedEvents(nullptr, 0);
        QApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    };
    type("123", Qt::Key_Return);
    EXPECT_EQ(b->Data<TRecord>().Value, 12);
    EXPECT_FALSE(editor()); // the Return key that ended the edit must not start the next one

    Tree.setColumnWidth(0, 1000);
    Tree.Focus(b, 0);
    QTest::keyClick(&Tree, Qt::Key_Return);
    ASSERT_TRUE(editor());
    EXPECT_TRUE(Tree.viewport()->rect().intersects(editor()->geometry()));
    EXPECT_EQ(Tree.currentIndex().column(), 1);
    type("34", Qt::Key_Tab);
    EXPECT_EQ(b->Data<TRecord>().Value, 34);
    EXPECT_FALSE(editor()); // Tab continues in the next row, which is not editable

    Tree.Focus(a, 0);
    QTest::keyClick(&Tree, Qt::Key_Right);
    EXPECT_EQ(Tree.currentIndex().column(), 1);
    QTest::keyClick(&Tree, Qt::Key_Left);
    EXPECT_EQ(Tree.currentIndex().column(), 0);
}

TEST_F(VirtualStringTree, ChangedCheckBoxCallsOnChecked) {
    TVirtualNode *a = Add(nullptr, "A");
    a->Checked = false;
    Add(nullptr, "no box");
    QStringList told;
    Tree.Nodes.OnChecked = [&](TVirtualNode &node) { told << node.Data<TRecord>().Name; };
    Tree.Focus(a, 0);
    QTest::keyClick(&Tree, Qt::Key_Space);
    EXPECT_EQ(*a->Checked, true);
    QTest::keyClick(&Tree, Qt::Key_Down);
    QTest::keyClick(&Tree, Qt::Key_Space);
    EXPECT_EQ(told, QStringList("A"));
}

TEST_F(VirtualStringTree, DroppedRowMovesBeforeRowUnderMouse) {
    Tree.SetRowsMovable(true);
    TVirtualNode *a = Add(nullptr, "A"), *b = Add(nullptr, "B"), *c = Add(nullptr, "C");
    const auto drop = [&](TVirtualNode *node, TVirtualNode *target) {
        Tree.Focus(node, 0);
        QMimeData data;
        QDropEvent event(Tree.visualRect(Tree.Nodes.IndexOf(target)).center(), Qt::MoveAction, &data,
                         Qt::LeftButton, Qt::NoModifier);
        Tree.dropEvent(&event);
        EXPECT_EQ(event.dropAction(), Qt::IgnoreAction);
    };
    drop(c, a);
    EXPECT_EQ(TreeText(Tree.Nodes), QStringList({"C|0", "A|0", "B|0"}));
    drop(c, b);
    EXPECT_EQ(TreeText(Tree.Nodes), QStringList({"A|0", "C|0", "B|0"}));
    drop(b, b);
    EXPECT_EQ(TreeText(Tree.Nodes), QStringList({"A|0", "C|0", "B|0"}));
    EXPECT_EQ(Tree.FocusedNode(), b);
}

TEST_F(VirtualStringTree, InvalidateRepaintsScrolledTree) {
    TVirtualNode *top = Add(nullptr, "top");
    for (int i = 0; i < 50; ++i)
        Add(top, QString::number(i));
    Tree.Nodes.FullExpand();
    Tree.scrollToBottom();
    QTest::qWait(50);
    bool isPainted = false;
    Tree.Nodes.OnPaintText = [&](const TVirtualNode &, int) -> std::optional<Qt::GlobalColor> {
        isPainted = true;
        return {};
    };
    Tree.Nodes.Invalidate();
    EXPECT_TRUE(QTest::qWaitFor([&] { return isPainted; }));
}

TEST_F(VirtualStringTree, StaysFastWithManyRows) {
    QElapsedTimer time;
    time.start();
    for (int i = 0; i < 500; ++i) {
        TVirtualNode *group = Add(nullptr, QString::number(i));
        for (int k = 0; k < 99; ++k)
            Add(group, QString::number(k));
    }
    Tree.Nodes.FullExpand();
    Tree.grab();
    const auto filled = time.restart();
    for (int i = 0; i < 10; ++i) {
        Tree.verticalScrollBar()->setValue(i * 4000);
        Tree.Nodes.Invalidate();
        Tree.grab();
    }
    RecordProperty("fill_ms", int(filled));
    RecordProperty("refresh_ms", int(time.elapsed() / 10));
    // If the time grew with the square of the number of rows, filling the tree would take minutes.
    EXPECT_LT(filled, 30000);
    EXPECT_LT(time.elapsed() / 10, 3000);
}
