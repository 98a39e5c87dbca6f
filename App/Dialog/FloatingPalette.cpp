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
PixelRect FreePlace(PixelSize size, const PixelRect& room, const std::vector<const Window*>& others)
{
    std::vector<PixelRect> taken;
    std::vector<int32_t> rights = {room.right}, tops = {room.top};
    for (const Window* const other : others) {
        taken.push_back(WindowRectOf(other->handle));
        rights.push_back(taken.back().left - kGap);
        tops.push_back(taken.back().bottom + kGap);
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

void FloatingPalette::Show()
{
    if (!IsVisible() && (GetSavedPosition() == IntPoint() || CoversOthers()))
        FindPlace();
    Dialog::Show();
}

bool FloatingPalette::IsPlacedByUser() const
{
    return GetSavedPosition() != IntPoint() && GetSavedPosition() != foundPlace;
}

static PixelRect RectAsLeft(const Window& palette)
{
    return RectAt(ToPixelPoint(palette.PlaceLeft()), WindowRectOf(palette.handle).Size());
}

// Those that the user has left on one another stay so. A place that was only found gives way.
bool FloatingPalette::CoversOthers() const
{
    return std::ranges::any_of(Others(true), [this](const Window* other) {
        const bool isLeftSo = IsPlacedByUser() && RectAsLeft(*this).Meets(RectAsLeft(*other));
        return !isLeftSo && WindowRectOf(handle).Meets(WindowRectOf(other->handle));
    });
}

static bool StaysShown(const Window& palette)
{
    const auto* const floating = dynamic_cast<const FloatingPalette*>(&palette);
    return palette.IsVisible() && !(floating && floating->IsLeaving());
}

std::vector<const Window*> FloatingPalette::Others(bool onlyShown) const
{
    std::vector<const Window*> others;
    for (int other = 0; other < kPaletteCount; ++other)
        if (const Window* const palette = owner->FindPalette(other);
            palette && palette != this && (!onlyShown || StaysShown(*palette)))
            others.push_back(palette);
    return others;
}

// At the right, beside the page and the other palettes. Those that are hidden keep their places as long as there is
// room. On a screen that is too small for the place that the user has chosen, another one stands in for it.
void FloatingPalette::FindPlace()
{
    const PixelSize size = WindowRectOf(handle).Size();
    const PixelRect room = RoomForPalettes(owner->mdiClient);
    PixelRect besidePage = room;
    besidePage.left += room.Width() * 2 / 3;
    PixelRect place = FreePlace(size, besidePage, Others(false));
    if (place.IsEmpty())
        place = FreePlace(size, besidePage, Others(true));
    if (place.IsEmpty())
        place = FreePlace(size, room, Others(true));
    if (place.IsEmpty())
        return;
    if (IsPlacedByUser())
        return Displace(ToIntPoint(place.TopLeft()));
    foundPlace = ToIntPoint(place.TopLeft());
    PlaceAt(foundPlace);
    OnRectChanged(GetWindowRect());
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
