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

    std::string GetSummary() const;
    std::vector<Entry> ListEntries() const;

private:
    Entry Selecting(BaseObject& object) const;
    void AddProfileEntries(std::vector<Entry>& entries) const;
    void AddSurfaceEntries(std::vector<Entry>& entries) const;

    DocumentWindow& document;
    std::vector<BaseObject*> selected; // of the top level
    Object3D* single = nullptr;        // the innermost object that holds all of the selection
};
