#pragma once

#include <iosfwd>

class DocumentWindow;

// A document as 3DMF, through the plug-in that is registered for it. False when there is none or it was stopped, and
// after a failure, which the user is told of.
bool Import3DMFViaPlugin(DocumentWindow& document, std::istream& stream); // adds to its scene
bool Write3DMFViaPlugin(DocumentWindow& document, std::ostream& stream);  // and flushes
