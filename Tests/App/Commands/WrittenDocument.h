#pragma once

#include <string>

class CommandWindow;
class PaintAttributeTable;

// The file that a copy of a window's document gives: a scene as a document, without the paint that nothing uses,
// and an artwork as the body of an artwork file.
class WrittenDocument {
public:
    WrittenDocument(CommandWindow& window, PaintAttributeTable& attributes);

    // Empty when both say the same, with numbers within rounding; otherwise the first lines that differ.
    std::string Difference(const WrittenDocument& other) const;

private:
    std::string text;
};
