/*
 * Plays mouse and keyboard input into dialogs and compares what a control then holds, shows and
 * has told its parent. OpenWith makes a dialog with the control under test and a second button;
 * screen.After schedules input, and Play lets it happen. Notes() gives what was told since it was
 * last asked, so every call also clears the way for the next expectation. Messages sent with Send
 * need no Play.
 */
#include "Platform/Kernel/Clock.h"
#include "Tests/Platform/User/Dialogs/DialogFixture.h"

using Log = std::vector<std::string>;

namespace {

// Notes begin with the control's id, hence the "3 " throughout: "3 0" is kItem with code 0.
constexpr int32_t kItem = 3, kOther = 4;

class Controls : public DialogFixture {
protected:
    // Places are in dialog units, here 1.5 pixels wide and about 1.6 high: the usual {5, 5, 85,
    // 17} is 120 pixels wide and about 20 high. The source is made anew, so one test can open
    // several dialogs in turn.
    void OpenWith(const char* className, uint32_t style, const PixelRect& place = {5, 5, 85, 17}, const char* text = "")
    {
        source = DialogSource({200, 120});
        source.Add(className, kItem, place, text, style | WS_TABSTOP);
        source.Add("BUTTON", kOther, {100, 100, 140, 114}, "Other");
        Open(source);
    }

    void Press(const char* key)
    {
        // A failed ASSERT leaves only this helper; the test itself goes on.
        ASSERT_TRUE(screen.After(20).Key(key)) << key;
        Play();
    }

    void Type(const std::string& text)
    {
        screen.After(20).Type(text);
        Play();
    }

    void Click(PixelPoint at)
    {
        screen.After(1000).Click(at); // no double click with the one before
        Play();
    }

    void AddTexts(uint32_t message)
    {
        // Tests count on this order: Points is 0, Inches 1, Centimetres 2, Millimetres 3. Adding
        // to a list box and to a combo box takes the same parameters, so the message alone tells
        // them apart.
        for (const char* text : {"Points", "Inches", "Centimetres", "Millimetres"})
            Send(kItem, message, 0, AsParam(text));
    }

    std::pair<int32_t, int32_t> Selection() const
    {
        // The start is in the low half, the end in the high half; equal halves are a caret without
        // a selection.
        const LRESULT selection = Send(kItem, EM_GETSEL);
        return {LowHalf(selection), HighHalf(selection)};
    }

    PixelPoint CornerOf(int32_t id) const
    {
        PixelRect rect;
        GetWindowRect(Item(id), &rect);
        return rect.TopLeft();
    }

    DialogSource source{{200, 120}};
};

} // namespace

TEST_F(Controls, ButtonsChangeByThemselvesOnlyWhenTheirStyleSaysSo)
{
    // The presses of a row add up on one button. Automatic styles go on by themselves: a check box
    // 1, 0, 1, three states 1, 2, 0, while a radio button stays at 1. The others only tell, and
    // leave the change to the parent, so they stay at 0.
    const struct {
        uint32_t style;
        std::vector<LRESULT> checks; // after each press
    } cases[] = {
        {BS_CHECKBOX, {0, 0}},      {BS_AUTOCHECKBOX, {1, 0, 1}}, {BS_3STATE, {0, 0}},
        {BS_AUTO3STATE, {1, 2, 0}}, {BS_RADIOBUTTON, {0, 0}},     {BS_AUTORADIOBUTTON, {1, 1}},
    };
    for (const auto& c : cases) {
        OpenWith("BUTTON", c.style);
        for (const LRESULT check : c.checks) {
            Click(Middle(kItem));
            EXPECT_EQ(Send(kItem, BM_GETCHECK), check) << c.style;
            EXPECT_EQ(Notes(), (Log{"3 0"})) << c.style;
        }
        // A check set by the program works with every style and tells nothing, or a parent that
        // answers a press this way would be told again.
        Send(kItem, BM_SETCHECK, 1);
        EXPECT_EQ(Send(kItem, BM_GETCHECK), 1) << c.style;
        EXPECT_EQ(Notes(), Log{}) << c.style;
    }
}

TEST_F(Controls, ButtonsTellOfAPressThatEndsOnThem)
{
    OpenWith("BUTTON", BS_PUSHBUTTON);
    // 100 pixels down is outside the button. A release there gives the press up, but leaving and
    // coming back before the release still makes one press.
    const PixelPoint on = Middle(kItem), off = {on.x, on.y + 100};
    screen.After(20).Drag(on, off);
    Play();
    EXPECT_EQ(Notes(), Log{});
    screen.After(20).Move(on).Press().After(10).Move(off).After(10).Move(on).Release();
    Play();
    EXPECT_EQ(Notes(), (Log{"3 0"}));
    // The click above gave the button the focus, so the key reaches it.
    Press("Space");
    EXPECT_EQ(Notes(), (Log{"3 0"}));
}

TEST_F(Controls, FieldsTakeTypingAndSelection)
{
    OpenWith("EDIT", 0, {5, 5, 85, 17}, "one two");
    // Each step starts from the state the last one left. Ctrl+Shift+Left leaves the caret at 4 and
    // the anchor at 7, so Shift+Right shrinks the selection to {5, 7}, and Ctrl+X takes "wo". Left
    // drops a selection at its start. Typing x and y is one change: Ctrl+Z brings back "wne t",
    // and a second one undoes the undoing. The two Backspaces are one change as well.
    const struct {
        const char* key;
        const char* text;
        std::pair<int32_t, int32_t> selection;
    } steps[] = {
        {"End", "one two", {7, 7}},
        {"Ctrl+Shift+Left", "one two", {4, 7}},
        {"Shift+Right", "one two", {5, 7}},
        {"Ctrl+X", "one t", {5, 5}},
        {"Home", "one t", {0, 0}},
        {"Ctrl+V", "woone t", {2, 2}},
        {"Delete", "wone t", {2, 2}},
        {"Backspace", "wne t", {1, 1}},
        {"Shift+End", "wne t", {1, 5}},
        {"Left", "wne t", {1, 1}},
        {"Ctrl+A", "wne t", {0, 5}},
        {"x", "x", {1, 1}},
        {"Delete", "x", {1, 1}},
        {"y", "xy", {2, 2}},
        {"Ctrl+Z", "wne t", {5, 5}},
        {"Ctrl+Z", "xy", {2, 2}},
        {"Backspace", "x", {1, 1}},
        {"Backspace", "", {0, 0}},
        {"Ctrl+Z", "xy", {2, 2}},
    };
    for (const auto& step : steps) {
        Press(step.key);
        EXPECT_EQ(TextOf(kItem), step.text) << step.key;
        EXPECT_EQ(Selection(), step.selection) << step.key;
    }
}

TEST_F(Controls, FieldsShareTheirTextWithOtherPrograms)
{
    OpenWith("EDIT", 0);
    screen.OfferFromElsewhere({{"text/plain;charset=utf-8", "12 \u20ac \u2192 caf\u00e9\nsecond line"}});
    Press("Ctrl+V");
    // The euro sign is 0x80 and the accented e 0xE9 in the program's code page; the arrow has no
    // place there and becomes a question mark. Copied out again as UTF-8, the first two are whole,
    // but the arrow stays lost.
    EXPECT_EQ(TextOf(kItem), "12 \x80 ? caf\xe9") << "one line, in the program's characters";
    Press("Ctrl+A");
    Press("Ctrl+C");
    ASSERT_EQ(screen.Offered().size(), 1u);
    EXPECT_EQ(screen.Offered()[0].data, "12 \u20ac ? caf\u00e9");
}

TEST_F(Controls, FieldsTellOfEveryChange)
{
    OpenWith("EDIT", 0);
    // The order matters: EN_UPDATE comes before EN_CHANGE, once per change, whether program or
    // user made it. Moving the caret is no change.
    const std::string updated = "3 " + std::to_string(EN_UPDATE), changed = "3 " + std::to_string(EN_CHANGE);
    SetWindowTextA(Item(kItem), "text");
    EXPECT_EQ(Notes(), (Log{updated, changed}));
    Type("a");
    EXPECT_EQ(Notes(), (Log{updated, changed}));
    Press("Left");
    EXPECT_EQ(Notes(), Log{});
}

TEST_F(Controls, FieldsSayWhereInputMethodsOpen)
{
    OpenWith("EDIT", 0);
    // There is a place only while a field has the focus. It follows the caret, by more than 10
    // pixels for four letters, and is gone once Tab leads to the button.
    ASSERT_TRUE(screen.TextPlace());
    const PixelRect before = *screen.TextPlace();
    Type("wide");
    ASSERT_TRUE(screen.TextPlace());
    EXPECT_GT(screen.TextPlace()->left, before.left + 10);
    Press("Tab");
    EXPECT_FALSE(screen.TextPlace());
}

TEST_F(Controls, FieldsSelectWithTheMouse)
{
    OpenWith("EDIT", 0, {5, 5, 85, 17}, "first second");
    const PixelPoint corner = CornerOf(kItem);
    // The field is 120 pixels wide, so 115 lies behind the last of the 12 letters and 4 before the
    // first. Dragging from end to start must give the same {0, 12} as the other way.
    const PixelPoint start = corner + PixelPoint{4, 10}, end = corner + PixelPoint{115, 10};
    screen.After(20).Drag(end, start);
    Play();
    EXPECT_EQ(Selection(), std::pair(0, 12));
    // The pause of 1000 keeps these presses apart from those before; 50 joins them. The word is
    // "first", 0 to 5, without the space after it.
    screen.After(1000).Click(start + PixelPoint{6, 0}).After(50).Click(start + PixelPoint{6, 0});
    Play();
    EXPECT_EQ(Selection(), std::pair(0, 5)) << "a second press selects the word";
    for (const uint32_t pause : {1000, 50, 50})
        screen.After(pause).Click(start + PixelPoint{6, 0});
    Play();
    EXPECT_EQ(Selection(), std::pair(0, 12)) << "a third selects everything";
    Click(end);
    EXPECT_EQ(Selection(), std::pair(12, 12));
}

TEST_F(Controls, OpenListsTellInOrder)
{
    OpenWith("COMBOBOX", CBS_DROPDOWNLIST, {5, 5, 85, 80});
    AddTexts(CB_ADDSTRING);
    Send(kItem, CB_SETCURSEL, 1);
    // With the extended interface Down opens a closed list instead of moving the choice.
    Send(kItem, CB_SETEXTENDEDUI, true);
    const std::string opened = "3 7", closed = "3 8", chosen = "3 1";
    // The choice starts at 1 and passes from step to step. First, Down opens, Down goes to 2, and
    // Enter tells of the choice before the closing. Then Up goes to 1, but Esc returns to 2
    // untold. Choosing the same line again is no choice to tell of. A letter opens the list too,
    // and m finds Millimetres, 3.
    const struct {
        const char* what;
        std::vector<const char*> keys;
        Log notes;
        LRESULT choice;
    } steps[] = {
        {"chosen", {"Down", "Down", "Enter"}, {opened, chosen, closed}, 2},
        {"given up", {"Down", "Up", "Esc"}, {opened, closed}, 2},
        {"the same again", {"Alt+Down", "Enter"}, {opened, closed}, 2},
        {"by its beginning", {"m", "Enter"}, {opened, chosen, closed}, 3},
    };
    for (const auto& step : steps) {
        for (const char* key : step.keys)
            ASSERT_TRUE(screen.After(20).Key(key));
        Play();
        EXPECT_EQ(Notes(), step.notes) << step.what;
        EXPECT_EQ(Send(kItem, CB_GETCURSEL), step.choice) << step.what;
        EXPECT_EQ(FocusedItem(), kItem) << step.what;
    }

    const PixelPoint box = Middle(kItem);
    const auto line = static_cast<int32_t>(Send(kItem, CB_GETITEMHEIGHT));
    // From the middle of the box, 12 pixels lead to its lower edge and half a line more into the
    // first line, so 0 is chosen.
    screen.After(20).Click(box).After(20).Click(box + PixelPoint{0, 12 + line / 2});
    Play();
    EXPECT_EQ(Notes(), (Log{opened, chosen, closed}));
    EXPECT_EQ(Send(kItem, CB_GETCURSEL), 0);
    screen.After(20).Click(box).After(20).Click(Middle(kOther));
    Play();
    EXPECT_EQ(Notes(), (Log{opened, closed})) << "a press elsewhere only closes the list";
}

TEST_F(Controls, DropDownListsFindATextByItsBeginning)
{
    OpenWith("COMBOBOX", CBS_DROPDOWNLIST, {5, 5, 85, 80});
    AddTexts(CB_ADDSTRING);
    // Case does not matter, but the text must begin that way: "cent" finds Centimetres, "metres"
    // finds nothing and leaves the choice at 2. The -1 searches from the top.
    EXPECT_EQ(Send(kItem, CB_SELECTSTRING, -1, AsParam("cent")), 2);
    EXPECT_EQ(Send(kItem, CB_SELECTSTRING, -1, AsParam("metres")), CB_ERR);
    EXPECT_EQ(Send(kItem, CB_GETCURSEL), 2);
    char text[32];
    EXPECT_EQ(Send(kItem, CB_GETLBTEXT, 3, AsParam(text)), 11);
    EXPECT_STREQ(text, "Millimetres");
    EXPECT_EQ(Notes(), Log{});

    PixelRect closed, open;
    GetWindowRect(Item(kItem), &closed);
    Send(kItem, CB_GETDROPPEDCONTROLRECT, 0, AsParam(&open));
    // The height a combo box is made with is that of the open one: 75 units are 122 pixels, field
    // and list together. Closed, only the field is left.
    EXPECT_LT(closed.Height(), 25);
    EXPECT_EQ(open.Height(), 122) << "as high as it was made";
}

TEST_F(Controls, ListsFindByAllLettersThatFollowEachOther)
{
    const struct {
        const char* className;
        uint32_t style, add, get;
        bool opens;
    } lists[] = {
        {"LISTBOX", 0, LB_ADDSTRING, LB_GETCURSEL, false},
        {"COMBOBOX", CBS_DROPDOWNLIST, CB_ADDSTRING, CB_GETCURSEL, false},
        {"COMBOBOX", CBS_DROPDOWNLIST, CB_ADDSTRING, CB_GETCURSEL, true},
    };
    // Letters typed without a pause make one beginning; after a pause a new one starts, so "open",
    // then "s", finds Sans. A repeated letter steps through the texts that begin with it: four
    // begin with o, so the fifth o is back at Open Mono. A letter that finds nothing, like x,
    // leaves the choice alone, and a whole name typed again stays at Open Sans rather than going
    // on to Open Sans Light.
    const struct {
        const char *first, *afterAPause;
        const char* found;
    } searches[] = {
        {"open sans", "", "Open Sans"},
        {"open", "s", "Sans"},
        {"o", "", "Open Mono"},
        {"oo", "", "Open Sans"},
        {"ooooo", "", "Open Mono"},
        {"op", "x", "Open Mono"},
        {" s", "", "Sans"},
        {"oo", "open sans", "Open Sans"},
    };
    const std::vector<std::string> texts = {"Avant",  "Open Mono", "Open Sans", "Open Sans Light",
                                            "Oxygen", "Sans",      "Scalelines"};
    for (const auto& list : lists)
        for (const auto& search : searches) {
            OpenWith(list.className, list.style, {5, 5, 85, 80});
            for (const std::string& text : texts)
                Send(kItem, list.add, 0, AsParam(text.c_str()));
            Send(kItem, CB_SETEXTENDEDUI, list.opens);
            screen.After(2000).Type(search.first);
            screen.After(1500).Type(search.afterAPause);
            // Typing has opened this list; Enter takes the line found and closes it.
            if (list.opens)
                screen.After(20).Key("Enter");
            Play();
            const LRESULT found = Send(kItem, list.get);
            // Nothing selected is -1, which must not become an index into texts.
            ASSERT_GE(found, 0) << search.first;
            EXPECT_EQ(texts[found], search.found) << list.className << ' ' << search.first << search.afterAPause;
        }
}

TEST_F(Controls, ListsTellOfWhatTheUserSelects)
{
    OpenWith("LISTBOX", LBS_NOTIFY | LBS_MULTIPLESEL, {5, 5, 85, 85});
    AddTexts(LB_ADDSTRING);
    const auto line = static_cast<int32_t>(Send(kItem, LB_GETITEMHEIGHT));
    // The middle of a line: index 2 is two and a half lines down.
    const auto place = [&](int32_t index) { return CornerOf(kItem) + PixelPoint{20, index * line + line / 2}; };
    const auto selected = [&] {
        std::string result;
        for (int32_t i = 0; i < 4; ++i)
            result += Send(kItem, LB_GETSEL, i) ? '1' : '0';
        return result;
    };
    Click(place(0));
    Click(place(2));
    EXPECT_EQ(selected(), "1010");
    EXPECT_EQ(Notes(), (Log{"3 1", "3 16", "3 1", "3 16"}));
    // Soon after the last press on the same line, this one counts as a double click and is told as
    // "3 2" alone.
    screen.After(50).Click(place(2));
    Play();
    EXPECT_EQ(Notes(), (Log{"3 2"}));

    Send(kItem, LB_SETSEL, false, -1);
    Send(kItem, LB_SETSEL, true, 3);
    EXPECT_EQ(selected(), "0001");
    EXPECT_EQ(Notes(), Log{});
}

TEST_F(Controls, LongListsScroll)
{
    OpenWith("LISTBOX", LBS_NOTIFY | WS_VSCROLL, {5, 5, 85, 37});
    for (int32_t i = 0; i < 30; ++i)
        Send(kItem, LB_ADDSTRING, 0, AsParam("text"));
    screen.After(20).Wheel(Middle(kItem), -1);
    Play();
    // One step of the wheel is three lines. Four lines fit, so with 30 of them the last top line
    // is 26, showing 26 to 29.
    EXPECT_EQ(Send(kItem, LB_GETTOPINDEX), 3);
    Click(Middle(kItem));
    Press("End");
    EXPECT_EQ(Send(kItem, LB_GETCURSEL), 29);
    EXPECT_EQ(Send(kItem, LB_GETTOPINDEX), 26);
}

// The list's scroll bar takes the mouse from the control for a while.
TEST_F(Controls, LongOpenListsScroll)
{
    OpenWith("COMBOBOX", CBS_DROPDOWNLIST, {5, 5, 85, 60});
    for (int32_t i = 0; i < 30; ++i)
        Send(kItem, CB_ADDSTRING, 0, AsParam("text"));
    PixelRect open;
    Send(kItem, CB_GETDROPPEDCONTROLRECT, 0, AsParam(&open));
    // The first point is on the lower arrow of the list's scroll bar, the second just below the
    // closed field, on the topmost line in sight. Two presses of the arrow move the list by two,
    // so that line is 2.
    const PixelPoint lineDown = {open.right - 8, open.bottom - 16}, firstItem = {open.left + 20, open.top + 28};
    screen.After(20)
        .Click(Middle(kItem))
        .After(50)
        .Click(lineDown)
        .After(50)
        .Click(lineDown)
        .After(50)
        .Click(firstItem);
    Play();
    EXPECT_EQ(Send(kItem, CB_GETCURSEL), 2);
    EXPECT_FALSE(GetCapture());
}

TEST_F(Controls, OpenListsLeaveTheirFieldInSight)
{
    const int32_t end = GetSystemMetrics(SM_CYSCREEN);
    // The list asks for more height than any screen place leaves, from the upper edge down to near
    // the lower one, so it must be cut to fit and open towards the side with more room.
    for (const int32_t top : {0, end / 3, end / 2, end - 100}) {
        OpenWith("COMBOBOX", CBS_DROPDOWNLIST, {5, 5, 85, 900});
        for (int32_t i = 0; i < 100; ++i)
            Send(kItem, CB_ADDSTRING, 0, AsParam("text"));
        SetWindowPos(dialog, nullptr, 0, top, 0, 0, SWP_NOSIZE | SWP_NOZORDER);
        PixelRect field, list;
        GetWindowRect(Item(kItem), &field);
        // This runs while the list is open. Its window is found by a point 5 pixels beyond the
        // field, on the side where it should be; on the wrong side the checks below would get
        // another window.
        screen.After(20).Click(Middle(kItem)).After(50).Call([&] {
            const bool isBelow = end - field.bottom > field.top;
            GetWindowRect(WindowFromPoint({field.left + 5, isBelow ? field.bottom + 5 : field.top - 5}), &list);
        });
        screen.After(50).Key("Esc");
        Play();
        EXPECT_FALSE(list.Meets(field)) << top;
        EXPECT_TRUE(list.top >= 0 && list.bottom <= end) << top;
        // The larger side is at least half the screen less half the field; 50 pixels leave room
        // for that.
        EXPECT_GT(list.Height(), end / 2 - 50) << top;
    }
}

TEST_F(Controls, ListsAreDrawnByTheirOwner)
{
    std::vector<std::string> drawn;
    // Set before the dialog opens, because the height is asked for while the list is being
    // created. An empty result leaves a message to the usual handling.
    onMessage = [&](WindowHandle, uint32_t message, WPARAM id, LPARAM lParam) -> std::optional<intptr_t> {
        if (message == WM_MEASUREITEM)
            FromParam<MeasureItemRecord*>(lParam)->height = 14;
        if (message != WM_DRAWITEM)
            return {};
        const auto& item = *FromParam<DRAWITEMSTRUCT*>(lParam);
        EXPECT_EQ(id, kItem);
        EXPECT_EQ(item.rect.Height(), 14);
        drawn.push_back(std::to_string(item.data) + (item.state & ODS_SELECTED ? " selected" : ""));
        return true;
    };
    OpenWith("LISTBOX", LBS_OWNERDRAWFIXED | LBS_MULTIPLESEL, {5, 5, 85, 31}); // 42 pixels
    for (int32_t i = 0; i < 5; ++i) {
        Send(kItem, LB_ADDSTRING, 0, AsParam(""));
        Send(kItem, LB_SETITEMDATA, i, 10 * i);
    }
    Send(kItem, LB_SETSEL, true, 3);
    Send(kItem, LB_SETTOPINDEX, 2);
    Play();
    EXPECT_EQ(drawn, (Log{"20", "30 selected", "40"}));
}

TEST_F(Controls, ScrollBarsTellWhatIsPressed)
{
    OpenWith("SCROLLBAR", SBS_HORZ, {5, 5, 139, 15}); // 201 pixels
    SetScrollRange(Item(kItem), 0, 100, true);
    SetScrollPos(Item(kItem), 50, true);
    const PixelPoint start = CornerOf(kItem) + PixelPoint{0, 8};
    const auto along = [&](int32_t x) { return start + PixelPoint{x, 0}; };
    // The arrows are at the ends of the 201 pixels, and position 50 puts the thumb in the middle,
    // so 40 and 150 are on the track beside it. Notes hold id, code and position; code 8 ends
    // every action. The parent never moves the bar, so each press finds the thumb in the same
    // place.
    const struct {
        const char* what;
        int32_t x;
        Log notes;
    } presses[] = {
        {"line up", 5, {"3 0 0", "3 8 0"}},
        {"page up", 40, {"3 2 0", "3 8 0"}},
        {"page down", 150, {"3 3 0", "3 8 0"}},
        {"line down", 196, {"3 1 0", "3 8 0"}},
    };
    for (const auto& press : presses) {
        Click(along(press.x));
        EXPECT_EQ(Notes(), press.notes) << press.what;
    }

    // One note at the press and three repeats while it is held, then the end.
    screen.After(1000).Move(along(5)).Press().After(520).Release();
    Play();
    EXPECT_EQ(Notes(), (Log{"3 0 0", "3 0 0", "3 0 0", "3 0 0", "3 8 0"})) << "held for a while";

    // 500 is 299 pixels past the bar, too far, so the thumb returns to 50. 250 is only 49 past it
    // and still counts, held at the end of the range, 100.
    screen.After(1000).Move(along(100)).Press().After(10).Move(along(500)).After(10).Release();
    Play();
    EXPECT_EQ(Notes(), (Log{"3 4 50", "3 8 0"})) << "dragged too far away, it goes back";
    screen.After(1000).Move(along(100)).Press().After(10).Move(along(250)).After(10).Release();
    Play();
    EXPECT_EQ(Notes(), (Log{"3 5 100", "3 4 100", "3 8 0"}));
    EXPECT_EQ(GetScrollPos(Item(kItem)), 50) << "the parent moves it";
}

TEST_F(Controls, ScrollBarsWithNothingToScrollAreDisabled)
{
    OpenWith("SCROLLBAR", SBS_VERT);
    const WindowHandle bar = Item(kItem);
    SetScrollRange(bar, 0, 0, true);
    EXPECT_FALSE(IsWindowEnabled(bar));
    SetScrollRange(bar, -5, 10, true);
    EXPECT_TRUE(IsWindowEnabled(bar));
    EnableScrollBar(bar, ESB_DISABLE_BOTH);
    // A range with something to scroll enables the bar only if the program has not disabled it
    // itself.
    SetScrollRange(bar, 0, 20, true);
    EXPECT_FALSE(IsWindowEnabled(bar)) << "the program's word counts too";
    SetScrollPos(bar, 30, true);
    // A position outside the range is held at its end: 30 becomes 20.
    EXPECT_EQ(GetScrollPos(bar), 20);
}

TEST_F(Controls, TrackbarsMoveAndTell)
{
    OpenWith("msctls_trackbar32", 0, {5, 5, 79, 23}); // 111 pixels: one for each step
    Send(kItem, TBM_SETPOS, true, 40);
    // With a pixel per step, position 40 has its middle at about 45. Ten pixels to the right make
    // 50; the 3 down do not matter.
    const PixelPoint thumb = CornerOf(kItem) + PixelPoint{45, 15};
    screen.After(20).Move(thumb).Press().After(10).Move(thumb + PixelPoint{10, 3}).After(10).Release();
    Play();
    EXPECT_EQ(Notes(), (Log{"3 5 50", "3 4 50", "3 8 0"}));
    Press("Right");
    EXPECT_EQ(Notes(), (Log{"3 1 0", "3 8 0"}));
    EXPECT_EQ(Send(kItem, TBM_GETPOS), 51);
    Send(kItem, TBM_SETPOS, true, 250);
    EXPECT_EQ(Send(kItem, TBM_GETPOS), 100);
}

TEST_F(Controls, ProgressShowsWhileTheProgramComputes)
{
    OpenWith("msctls_progress32", 0);
    const PixelPoint middle = Middle(kItem);
    const uint32_t before = screen.PixelAt(middle);
    // 40000 does not fit a signed half, so the limits must be read as unsigned. 30000 of it is
    // three quarters, which covers the middle.
    Send(kItem, PBM_SETRANGE, 0, PackHalves(0, 40000));
    Send(kItem, PBM_SETPOS, 30000);
    // There is no Play here: the bar must appear though the program handles no messages, so
    // looking at the clock has to be enough.
    GetTickCount(); // a computation that looks at the clock
    EXPECT_NE(screen.PixelAt(middle), before);
}

TEST_F(Controls, TextsLetTheMouseThrough)
{
    OpenWith("STATIC", SS_LEFT, {5, 5, 85, 17}, "Text");
    EXPECT_EQ(WindowFromPoint(Middle(kItem)), dialog);
    // Static, because a lambda that captures cannot become a window procedure.
    static WindowProcedure usual;
    usual = FromParam<WindowProcedure>(GetWindowLongA(Item(kItem), GWL_WNDPROC));
    // The usual procedure lets the mouse through to the dialog. With the default answer to
    // WM_NCHITTEST instead, the text itself is found.
    const WindowProcedure own = [](WindowHandle window, uint32_t message, WPARAM wParam, LPARAM lParam) {
        return message == WM_NCHITTEST ? DefWindowProcA(window, message, wParam, lParam)
                                       : CallWindowProcA(usual, window, message, wParam, lParam);
    };
    SetWindowLongA(Item(kItem), GWL_WNDPROC, reinterpret_cast<intptr_t>(own));
    EXPECT_EQ(WindowFromPoint(Middle(kItem)), Item(kItem));
}

// Whatever a control tells, its window may be gone when it comes back.
TEST_F(Controls, MayBeDestroyedWhileTheyTell)
{
    const std::pair<const char*, uint32_t> classes[] = {
        {"BUTTON", BS_AUTORADIOBUTTON}, {"EDIT", 0},
        {"COMBOBOX", CBS_DROPDOWNLIST}, {"LISTBOX", LBS_NOTIFY},
        {"SCROLLBAR", SBS_HORZ},        {"msctls_trackbar32", 0},
    };
    for (const auto& [name, style] : classes)
        for (int32_t survived = 0; survived < 4; ++survived) { // messages before the one that destroys
            // The handler of the last round refers to its variables, which are gone, and must not
            // see the messages of a new dialog.
            onMessage = {};
            OpenWith(name, style);
            // The focus starts elsewhere, so the click has to bring it to the control.
            SetFocus(Item(kOther));
            SetScrollRange(Item(kItem), 0, 100, true);
            for (const uint32_t add : {CB_ADDSTRING, LB_ADDSTRING})
                if ((add == CB_ADDSTRING) == (std::string(name) == "COMBOBOX"))
                    Send(kItem, add, 0, AsParam("text"));
            int32_t left = survived;
            onMessage = [&](WindowHandle, uint32_t message, WPARAM, LPARAM) -> std::optional<intptr_t> {
                // Only these two messages count. With survived at 2 the third one destroys the
                // control; after that left is negative, so it happens once. A control that tells
                // less often than that just lives through the input.
                if ((message == WM_COMMAND || message == WM_HSCROLL) && left-- == 0)
                    DestroyWindow(Item(kItem));
                return {};
            };
            const PixelPoint at = CornerOf(kItem) + PixelPoint{10, 10};
            screen.After(1000).Click(at).After(10).Type("ab").After(10).Click(at);
            Play();
            EXPECT_TRUE(IsWindow(dialog)) << name;
            // A control destroyed in the middle of a press must not leave the mouse captured.
            EXPECT_FALSE(GetCapture()) << name;
            DestroyWindow(dialog);
        }
}
