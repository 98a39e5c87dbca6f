#pragma once

#include "App/Art/Paint/CCDict.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

class Command;

// A working copy of a document's custom colours. It remembers which of them each colour began as, so that materials
// can follow whatever has happened to it since.
class CustomColorsEdit {
public:
    static constexpr std::size_t kLongestName = 31;
    static constexpr int32_t kNoMemory = -1, kNameTaken = -2; // in the place of an index

    explicit CustomColorsEdit(CCDict& original);
    bool IsReady() const { return colors != nullptr; } // false without memory; nothing else may be used then

    CCDict& Colors() const { return *colors; } // may be added to
    int32_t Count() const { return colors->entries.Count(); }
    ColorValue& operator[](int32_t index) const { return *colors->entries[index]; }

    // Both answer where the colour stands now.
    int32_t NewColor(const std::string& nameFormat); // white, with the lowest number that is free
    int32_t Rename(int32_t index, const std::string& name);
    void SetInks(int32_t index, ColorValue color); // from a gray or a process colour
    void Delete(const std::vector<bool>& rows);

    // For each colour, whether none of those attributes has it.
    std::vector<bool> FindUnused(const PaintAttributeTable& table, const IntList& used) const;

    // Puts the colours into the original dictionary, and answers the command that has the table follow and can undo it
    // all. Null without memory, when nothing has changed.
    Command* Commit(DocumentWindow* document, PaintAttributeTable& table) const;

private:
    int32_t IndexOf(const std::string& name) const;
    int32_t SuccessorOf(const ColorValue& originalColor) const; // negative when it was deleted

    CCDict& original;
    std::unique_ptr<CCDict> colors;
    std::map<std::string, const ColorValue*> successors; // by the names in the original; those deleted are missing
};
