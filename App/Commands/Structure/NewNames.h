#pragma once

class Artwork;
class BaseObject;

// These answer 0, or 1 without memory.

int GiveName(BaseObject& object, const char* name);
// After that text (see ObjectNameText), with a number that no other art in the artwork has behind it.
int GiveFreeName(BaseObject& object, Artwork& artwork, int text);
// As one of several pieces: "base-0", "base-1". The base, which may be null, is cut to leave room for the number.
int NameNumberedFrom(BaseObject& piece, const char* base, int number);
