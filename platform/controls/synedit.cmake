# The source editor is a separate target, because only this part needs QScintilla.
add_library(synedit STATIC
  Fonts.cpp
  LineDifferences.cpp
  SynCompletionProposal.cpp
  SynCppSyn.cpp
  SynEdit.cpp
  SynEditKeys.cpp
  SynEditLooks.cpp
  SynEditPlugin.cpp
  SynEditSearch.cpp
  SynGeneralSyn.cpp
  SynHighlighter.cpp
  SynWords.cpp)
target_link_libraries(synedit PUBLIC controls QScintilla::QScintilla)
