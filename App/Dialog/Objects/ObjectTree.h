#pragma once

#include <string>
#include <vector>

class BaseObject;
class DocumentWindow;
class Object3D;

// Scenes and artwork as the outlines that the objects palette and the info box show.

struct ObjectRow {
    BaseObject* object;
    int depth; // 0 for the root's children
};

bool CanHaveParts(const BaseObject& object);
std::vector<BaseObject*> PartsOf(BaseObject& object); // children, or surfaces

// The state lies with the object. Groups of solids begin expanded.
bool IsExpanded(const BaseObject& object);
void SetExpanded(BaseObject& object, bool expanded);

enum class Listing { kExpandedRows, kAllRows };
std::vector<ObjectRow> ListRows(BaseObject& root, Listing listing);

std::string GetObjectLabel(BaseObject& object); // never empty
std::string FormatSelectionText(int format, int number);
bool SharesOneArtwork(const Object3D& solid); // on all its surfaces

// What can be opened on an object, in the order of the palette's columns.
enum ObjectEditor { kMappingEditor, kRevolveEditor, kExtrudeEditor, kBevelEditor, kObjectEditorCount };
bool HasEditor(const BaseObject& object, int editor);
void OpenEditor(DocumentWindow& document, BaseObject& selected, int editor);
