#pragma once

class QString;
class TSynCustomHighlighter;

// Sets the colours of key words, comments, numbers and directives. Other attributes do not change.
void SetStandardColors(TSynCustomHighlighter &highlighter);
// Like SetStandardColors(), but also removes all other colours and styles, and makes the background white.
void SetFactoryColors(TSynCustomHighlighter &highlighter);

// A colour file contains a section for each attribute. If an attribute is missing from the file, LoadColors()
// removes its colours and styles. If the file does not exist, LoadColors() changes nothing.
void LoadColors(TSynCustomHighlighter &highlighter, const QString &path);
[[nodiscard]] bool SaveColors(const TSynCustomHighlighter &highlighter, const QString &path);
