#pragma once

#include <functional>
#include <string>
#include <vector>

class BaseObject;
class DocumentWindow;
class Object3D;

// What a document's info box says of the selection, and what its popup offers. It is made for the moment, and must not
// outlive a change of the document.
class ObjectEditHelper {
public:
    struct Entry {
        std::string text;
        std::function<void()> choose;
    };

    explicit ObjectEditHelper(DocumentWindow& document);

    std::string GetName() const; // of the one object that is selected, or how many are
    std::vector<Entry> ListEntries() const;
    void EditObject(int entryFromOne) const; // a number that no entry has does nothing

private:
    Entry Selecting(BaseObject& object) const;
    void AddProfileEntries(std::vector<Entry>& entries) const;
    void AddSurfaceEntries(std::vector<Entry>& entries) const;

    DocumentWindow& document;
    std::vector<BaseObject*> selected; // of the top level
    Object3D* single = nullptr;        // the innermost object that holds all of the selection
};
