/*
 * Checks dialog templates by arithmetic on their controls, without opening a dialog. Most tests go
 * through the dialog numbers found in the module, so a new template is covered without being
 * listed. Text is measured with a font selected into a memory device context, and a control's
 * class and style decide how much of its place the words may use.
 */
#include "Platform/Gdi/Gdi.h"
#include "Platform/User/Controls/AccessKey.h"
#include "Platform/User/Controls/Controls.h"
#include "Platform/User/Dialogs/DialogTemplate.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"
#include "Tests/App/Shell/Resources/ResourceFixture.h"

#include <filesystem>

namespace {

// These look at whatever templates there are.
class ResourceTemplates : public ResourceFixture {
protected:
    // The font and the context are initialized before this body runs, so both exist here.
    ResourceTemplates() { SelectObject(dc, font); }
    ~ResourceTemplates() override
    {
        // The context goes first, since a font should not be deleted while it is selected into
        // one.
        DeleteDC(dc);
        DeleteObject(font);
    }

    DialogTemplate Load(int id) const
    {
        DialogTemplate source;
        EXPECT_TRUE(source.Read(LockResource(FindResourceA(module, id, RT_DIALOG)))) << id;
        return source;
    }

    bool Fits(const std::string& text, PixelSize room) const
    {
        PixelRect needed = {0, 0, room.width, 0};
        // DT_CALCRECT only measures. Lines wrap at the given width, but a single word that is too
        // long widens the rectangle, so the width has to be compared as well as the height.
        DrawTextA(dc, text.c_str(), -1, &needed, DT_CALCRECT | DT_WORDBREAK);
        return needed.Width() <= room.width && needed.Height() <= room.height;
    }

    const FontHandle font = CreateFontA(-11, FW_NORMAL, "MS Sans Serif");
    const DeviceContext dc = CreateCompatibleDC(nullptr);
};

// What is left for the control's words; nothing when it shows none.
std::optional<PixelSize> RoomForText(const DialogTemplate::Control& control)
{
    constexpr int32_t kBesideCaption = 8, kBesideLabel = 17;
    // The same low bits mean different things for each class, so they are compared only together
    // with the class name.
    const uint32_t type = control.style & BS_TYPEMASK;
    const PixelSize size = control.place.Size();
    if (control.className == "STATIC" && type <= SS_RIGHT)
        return size;
    if (control.className != "BUTTON" || type == BS_OWNERDRAW)
        return std::nullopt;
    // A push button 60 wide leaves 52 for its caption, a check box of that width 43. The height is
    // left whole.
    return PixelSize{size.width - (type <= BS_DEFPUSHBUTTON ? kBesideCaption : kBesideLabel), size.height};
}

bool StandsAroundOthers(const DialogTemplate::Control& control)
{
    const bool isFrame = control.className == "BUTTON" && (control.style & BS_TYPEMASK) == BS_GROUPBOX;
    // Controls with WS_CLIPSIBLINGS are excused from the overlap check just like group boxes.
    return isFrame || (control.style & WS_CLIPSIBLINGS);
}

// That of a combo box has room for the open list.
PixelRect ClosedPlace(const DialogTemplate::Control& control)
{
    constexpr int32_t kClosedHeight = 20;
    PixelRect place = control.place;
    // A combo box from 10 to 90 is taken as 10 to 30.
    if (control.className == "COMBOBOX")
        place.bottom = place.top + kClosedHeight;
    return place;
}

TEST_F(ResourceTemplates, EveryOneThatTheCodeNamesExists)
{
    std::string code;
    for (const auto& file : std::filesystem::recursive_directory_iterator(SOURCE_FOLDER "/App")) {
        if (file.path().extension() == ".cpp")
            code += ReadSource(file.path());
    }
    // Proves that the sources were really read. With an empty text no name would be found, and the
    // loop below would pass for every template.
    ASSERT_NE(code.find("return kTemplateProgress;"), std::string::npos);
    for (const auto& [name, id] : MembersOf("DialogTemplateId"))
        EXPECT_TRUE(code.find(name) == std::string::npos || Has(RT_DIALOG, id)) << name;
}

TEST_F(ResourceTemplates, IdsOfADialogRunWithoutAGap)
{
    for (const int id : AllOf(RT_DIALOG)) {
        const DialogTemplate source = Load(id);
        if (source.className.empty()) // an alert, or a part of the system's dialogs
            continue;
        std::set<int> ids;
        for (const auto& control : source.controls)
            ids.insert(control.id);
        // Equal sizes mean that no id comes twice. With the lowest 1 and the highest equal to the
        // count, no number can be left out: ids 1, 2 and 4 give 4 where 3 is expected.
        EXPECT_EQ(ids.size(), source.controls.size()) << id;
        EXPECT_EQ(std::pair(*ids.begin(), *ids.rbegin()), std::pair(1, static_cast<int>(ids.size()))) << id;
    }
}

TEST_F(ResourceTemplates, NothingIsCutOffAndNoAccessKeyComesTwice)
{
    for (const int id : AllOf(RT_DIALOG)) {
        const DialogTemplate source = Load(id);
        std::set<char> keys;
        for (const auto& control : source.controls) {
            SCOPED_TRACE(testing::Message() << "item " << control.id << " of " << id << ": " << control.text);
            if (control.className != "COMBOBOX") { // its height is that of the open list
                // Places are relative to the dialog, so its own area starts at the origin here.
                EXPECT_TRUE(RectAt({}, source.place.Size()).Contains(control.place));
            }
            if (const std::optional<PixelSize> room = RoomForText(control); room && !control.text.empty()) {
                EXPECT_TRUE(Fits(control.text, *room));
            }
            const char key = AccessKeyOf(control.text);
            // Keys are gathered per dialog, and a control without one passes.
            EXPECT_TRUE(!key || keys.insert(key).second);
        }
    }
}

TEST_F(ResourceTemplates, NoControlCoversAnother)
{
    for (const int id : AllOf(RT_DIALOG)) {
        if (id == kTemplateColor || id == kTemplateCustomColors) // they show their controls by turns
            continue;
        DialogTemplate source = Load(id);
        // Frames overlap what they surround on purpose, so they are taken out of this loaded copy
        // before pairs are compared.
        std::erase_if(source.controls, StandsAroundOthers);
        for (auto one = source.controls.begin(); one != source.controls.end(); ++one)
            for (auto other = source.controls.begin(); other != one; ++other)
                EXPECT_TRUE(Intersection(ClosedPlace(*one), ClosedPlace(*other)).IsEmpty())
                    << "items " << other->id << " and " << one->id << " of " << id;
    }
}

TEST_F(ResourceTemplates, EveryMessageFitsItsAlert)
{
    // The text control is found by its position, so the order of controls in this template
    // matters.
    const PixelSize room = Load(kTemplateMessage).controls[1].place.Size();
    // Tries each index a group can have; formats are measured with their placeholders as written.
    for (const int group : {kStringsQuestions, kStringsErrors, kStringsRanges, kStringsFailures})
        for (int index = 1; index < 100; ++index)
            EXPECT_TRUE(Fits(Text(group, index), room)) << Text(group, index);
}

} // namespace
