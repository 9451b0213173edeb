#include "platform/controls/SynEditPlugin.h"

#include "platform/controls/SynEdit.h"

TSynEditPlugin::TSynEditPlugin(TSynEdit *editor) : m_Editor(editor) {
    if (editor) editor->m_Plugins.append(this);
}

TSynEditPlugin::~TSynEditPlugin() {
    if (m_Editor) m_Editor->m_Plugins.removeOne(this);
}
