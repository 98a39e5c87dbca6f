#pragma once

#include <iosfwd>

class DocumentWindow;

// A document as 3DMF, through the plug-in that is registered for it.

// Adds to the document's scene. False when there is no plug-in or it was stopped, and after a failure, which the user is
// told of.
bool Import3DMFViaPlugin(DocumentWindow& document, std::istream& stream);
// And flushes. Answers a FailureCode; without a plug-in the user has cancelled.
int Write3DMFViaPlugin(DocumentWindow& document, std::ostream& stream);
