/*
 * Holds the defaults of the settings, compares two sets of them and guards access to the palette
 * tables. Setters for palettes mark the object as changed, which Write needs to see;
 * SetStandardView leaves that to its caller.
 */
#include "App/Framework/Application/Preferences.h"

#include "App/Geometry/View/Camera.h"

#include <tuple>

static bool IsPaletteIndex(int index)
{
    // Checks the size of the tables, not the named palettes: 19 passes, -1 and 20 do not.
    return index >= 0 && index < kPaletteCount;
}

Preferences::Preferences()
{
    for (const int index : {kColorPalette, kInfoBarPalette, kDocumentToolPalette})
        paletteOpen[index] = 1;
}

void Preferences::SetDefaults()
{
    // The assignment below resets every field, so an unsaved change would be forgotten without
    // this copy.
    const bool wasChanged = changed;
    *this = Preferences();
    changed = wasChanged;
    // The assignment has emptied the name as well.
    LoadUnitName();
}

bool Preferences::Equals(const Preferences& other) const
{
    // A setting added to the dialog must be added here too, or a change to it goes unnoticed.
    const auto settings = [](const Preferences& p) {
        return std::tie(p.drawOption, p.renderOptionA, p.renderSetting, p.renderOptionB, p.renderFlag, p.beepWhenDone,
                        p.renderOptionC, p.renderOptionExtra, p.viewAngles.horizontal, p.viewAngles.vertical,
                        p.operationSetting, p.unit, p.arrowStep, p.viewOption, p.meshOption, p.reservedSetting,
                        p.undoLevels, p.feedbackSetting, p.showPageMarks);
    };
    // Two folders that are both unset count as the same.
    const bool hasSameFolder = folderA.Equals(other.folderA) || (!folderA.isValid && !other.folderA.isValid);
    return hasSameFolder && settings(*this) == settings(other);
}

IntPoint Preferences::GetPalettePosition(int index) const
{
    return IsPaletteIndex(index) ? palettePositions[index] : IntPoint();
}

void Preferences::SetPalettePosition(int index, int32_t x, int32_t y)
{
    if (!IsPaletteIndex(index))
        return;
    palettePositions[index] = {x, y};
    changed = true;
}

bool Preferences::IsPaletteOpen(int index) const
{
    return IsPaletteIndex(index) && paletteOpen[index];
}

void Preferences::SetPaletteOpen(int index, bool open)
{
    if (!IsPaletteIndex(index))
        return;
    paletteOpen[index] = open;
    changed = true;
}

void Preferences::SetStandardView(int view)
{
    viewAngles = Camera::GetStandardViewAngles(view);
}

int Preferences::GetStandardView() const
{
    return 1 + Camera::FindStandardView(viewAngles);
}

void Preferences::LoadUnitName()
{
    unitName = Units::GetName(unit);
}
