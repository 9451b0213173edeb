#pragma once

class QString;
class TSynCustomHighlighter;

// Key words, comments, numbers and directives stand out; everything else looks like the editor's text.
void SetStandardColors(TSynCustomHighlighter &highlighter);
void SetFactoryColors(TSynCustomHighlighter &highlighter); // the same on white

// The colour files have a section for each attribute. What an existing file lacks has no colour and no style;
// a missing file changes nothing.
void LoadColors(TSynCustomHighlighter &highlighter, const QString &path);
[[nodiscard]] bool SaveColors(const TSynCustomHighlighter &highlighter, const QString &path);
