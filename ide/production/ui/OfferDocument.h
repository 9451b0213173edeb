#pragma once

class QString;

// Tells what became of a document, and opens it if the user wants to see it. Gives back whether it was made.
bool OfferDocument(const QString &document, bool isCreated);
