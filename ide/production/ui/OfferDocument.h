#pragma once

class QString;

// Shows whether a document was created. If it was, asks the user whether to open it. Returns isCreated.
bool OfferDocument(const QString &document, bool isCreated);
