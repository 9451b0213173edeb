#pragma once

class QString;

// Reports whether a document has been created. If so, asks the user whether to open it. Returns isCreated.
bool OfferDocument(const QString &document, bool isCreated);
