#pragma once

class BaseObject;

// How the user comes to the drawing behind an object.
enum class DrawingAccess { kPressOnObject, kMenuCommand, kApply };

// May this drawing be edited? Whatever is locked in it locks its object, too. A double click, in a view or in the list
// of objects, is easily made by mistake, and stops at that. The menu command and Apply are meant, and look into the
// drawing: whoever has locked a part of it could never edit the rest again otherwise.
bool MayEditDrawing(const BaseObject& object, DrawingAccess access);
