#pragma once

#include "App/Geometry/Point2D.h"

#include <vector>

class ArtList;
class PaintAttribute;
class TextBuffer;
class TextFont;

// The outlines of the text, one compound for each character that shows something, with the start of the text
// at the origin. Lays the text out. Null when memory runs out or an outline is damaged, and for characters
// that the font can't show at all: whoever takes no outlines for no text would delete it.
ArtList* TextToOutlines(TextFont& font, const PaintAttribute& paint, TextBuffer& text);

// Where the origins of the characters lie in those outlines. The text is laid out in the font.
std::vector<Point2D> PlacesOfCharacters(const TextBuffer& text, const TextFont& font);
