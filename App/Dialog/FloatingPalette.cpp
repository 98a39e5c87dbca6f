#include "App/Dialog/FloatingPalette.h"

#include "App/Framework/Services/PixelGeometry.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Platform/User/Input/Input.h"
#include "Resources/ResourceIds.h"

#include <algorithm>
#include <vector>

namespace {

// Pixels
constexpr int32_t kGap = 4;     // between palettes, and to the edges of a document
constexpr int32_t kTopBar = 30; // of a document or an artwork window: its Apply button is at the right

// Where palettes may open: as much of the frame as a document that fills it shows.
PixelRect RoomForPalettes(WindowHandle documents)
{
    PixelRect room = WindowRectOf(documents).Inset(kGap, kGap);
    room.top += kTopBar;
    room.right -= GetSystemMetrics(SM_CXVSCROLL);
    room.bottom -= GetSystemMetrics(SM_CYHSCROLL);
    return room;
}

// As far to the right as there is room, and there as high as possible. An empty one when there is none.
PixelRect FreePlace(PixelSize size, const PixelRect& room, const std::vector<PixelRect>& taken)
{
    std::vector<int32_t> rights = {room.right}, tops = {room.top};
    for (const PixelRect& other : taken) {
        rights.push_back(other.left - kGap);
        tops.push_back(other.bottom + kGap);
    }
    std::ranges::sort(rights, std::greater());
    std::ranges::sort(tops);
    for (const int32_t right : rights) {
        for (const int32_t top : tops) {
            const PixelRect place = RectAt({right - size.width, top}, size);
            const auto meets = [&](const PixelRect& other) { return place.Meets(other); };
            if (room.Contains(place) && std::ranges::none_of(taken, meets))
                return place;
        }
    }
    return {};
}

} // namespace

FloatingPalette::FloatingPalette(Application* owner, uint16_t templateId, PaletteNumber index, int16_t menuCommand)
    : Dialog(owner, true),
      templateId(templateId),
      index(index),
      menuCommand(menuCommand)
{
    defaultItem = kOkItem;
}

// Before the user has chosen a place, and when another palette has taken it meanwhile.
void FloatingPalette::Show()
{
    if (!IsVisible() && !IsPlacedByUser() && (foundPlace == IntPoint() || CoversOthers()))
        FindPlace();
    Dialog::Show();
}

bool FloatingPalette::IsPlacedByUser() const
{
    const IntRect rect = GetWindowRect();
    return Dialog::GetSavedPosition() != IntPoint() && IntPoint{rect.left, rect.top} != foundPlace;
}

bool FloatingPalette::CoversOthers() const
{
    const PixelRect place = WindowRectOf(handle);
    return std::ranges::any_of(PlacesOfOthers(true), [&](const PixelRect& other) { return place.Meets(other); });
}

std::vector<PixelRect> FloatingPalette::PlacesOfOthers(bool onlyShown) const
{
    std::vector<PixelRect> places;
    for (int other = 0; other < kPaletteCount; ++other)
        if (const Window* const palette = owner->FindPalette(other);
            palette && palette != this && (palette->IsVisible() || !onlyShown))
            places.push_back(WindowRectOf(palette->handle));
    return places;
}

// At the right, beside the page and the other palettes. Those that are hidden keep their places as long as there is
// room.
void FloatingPalette::FindPlace()
{
    const PixelSize size = WindowRectOf(handle).Size();
    const PixelRect room = RoomForPalettes(owner->mdiClient);
    PixelRect besidePage = room;
    besidePage.left += room.Width() * 2 / 3;
    PixelRect place = FreePlace(size, besidePage, PlacesOfOthers(false));
    if (place.IsEmpty())
        place = FreePlace(size, besidePage, PlacesOfOthers(true));
    if (place.IsEmpty())
        place = FreePlace(size, room, PlacesOfOthers(true));
    if (place.IsEmpty())
        return;
    foundPlace = ToIntPoint(place.TopLeft());
    PlaceAt(foundPlace);
}

void FloatingPalette::FocusFirstField()
{
    for (int item = 1; item <= ItemCount(); ++item)
        if (GetItem(item)->kind == kItemField && (GetItem(item)->flags & kItemEnabled))
            return FocusItem(item, true);
}

bool FloatingPalette::Help()
{
    return owner->ShowHelp(kCommandTopicBase + menuCommand, kHelpTopic);
}
