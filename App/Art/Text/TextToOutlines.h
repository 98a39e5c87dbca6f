#pragma once

#include "App/Geometry/Point2D.h"

#include <vector>

class ArtList;
class PaintAttribute;
class TextBuffer;
class TextFont;

// Whether any of the text's letters can be read from the font; without letters, whether any at all can. One whose
// file is gone or damaged shows nothing.
bool CanShow(const TextFont& font, const TextBuffer& text);

// Where the font can't show the text, another one of the program's stands in for it. There may be none.
void UseReadableFont(TextFont& font, const TextBuffer& text);

// The outlines of the text, one compound for each character that shows something, with the start of the text
// at the origin. Lays the text out in the font, once that is readable. Null when memory runs out.
ArtList* TextToOutlines(TextFont& font, const PaintAttribute& paint, TextBuffer& text);

// Of a text without outlines: whether it is to go, since it shows nothing in the font that it is meant for. One that
// only can't be drawn here stays.
bool IsEmptyText(const TextFont& font, const TextBuffer& text);

// Where the origins of the characters lie in those outlines. The text is laid out in the font.
std::vector<Point2D> PlacesOfCharacters(const TextBuffer& text, const TextFont& font);
