#pragma once

#include <cstddef>

class GGroup;
class NativeReader;
class PaintAttributeTable;

// Reads the object whose record begins with the tag into the group, which lies that deep in the scene. Any other
// token is passed over.
void ReadChild(NativeReader& reader, int tag, GGroup& group, PaintAttributeTable& attributes, std::size_t depth);
