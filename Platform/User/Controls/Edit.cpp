/*
 * Serves a one-line text field: typing, selection, clipboard, one step of undo, scrolling and the
 * blinking caret. Messages enter at Take, which passes keys, mouse and timers on to TakeInput.
 * Edits by the user end in Insert, which replaces the selection and notes the undo state; Insert,
 * Undo and SetText then hand the new text to Store, which keeps it as the window's text and tells
 * the parent. Movements of caret and selection go through Select. Both ways lead to ShowCaret,
 * which scrolls and asks for the redrawing that Paint does.
 */
#include "Platform/Gdi/DeviceContexts.h"
#include "Platform/Gdi/Drawing.h"
#include "Platform/Gdi/Regions.h"
#include "Platform/Gdi/Text/TextDrawing.h"
#include "Platform/Kernel/Clock.h"
#include "Platform/Kernel/Files/FileNames.h"
#include "Platform/Kernel/TextCode.h"
#include "Platform/Screen/DesktopClipboard.h"
#include "Platform/User/Controls/ControlBase.h"
#include "Platform/User/Input/Input.h"
#include "Platform/User/Input/MessageLoop.h"
#include "Platform/User/Input/PastedData.h"
#include "Platform/User/ScreenAccess.h"

#include <cerrno>
#include <optional>
#include <utility>

namespace {

constexpr uintptr_t kCaretTimer = 1, kScrollTimer = 2;
constexpr uint32_t kScrollInterval = 50; // milliseconds, while the pointer is dragged beside the field
constexpr int32_t kMargin = 3;           // beside the text
constexpr size_t kLongest = INT16_MAX;   // places in the text are told as halves

// Characters that the keyboard gives with Ctrl.
constexpr char kSelectAll = 'A' - '@', kCopy = 'C' - '@', kPaste = 'V' - '@', kCut = 'X' - '@', kUndo = 'Z' - '@',
               kBackspace = '\b';

// The text itself is no member: methods fetch it anew with Text(). `anchor` and `caret` are byte
// offsets into it and must not exceed its length, since substr throws beyond the end; Store and
// Select set them to fit.
class Edit : public ControlBase {
public:
    using ControlBase::ControlBase;
    LRESULT Take(uint32_t message, WPARAM wParam, LPARAM lParam) override;

private:
    int32_t Start() const { return std::min(anchor, caret); }
    int32_t End() const { return std::max(anchor, caret); }
    std::string Selection() const { return Text().substr(Start(), End() - Start()); }
    std::string FromDesktop(const std::string& text) const
    {
        return Style() & ES_FILENAME ? ProgramFileName(text) : NearestFromUtf8(text);
    }
    // The code for a character is several bytes, and the caret never stands among them.
    int32_t PlaceBefore(int32_t place) const;
    int32_t PlaceAfter(int32_t place) const;

    LRESULT SetText(const char* text);
    void Insert(const std::string& text); // in place of the selection
    void Store(const std::string& text, int32_t place);
    void Undo();                           // and once more: the other way
    void Select(int32_t from, int32_t to); // the caret stands at `to`
    LRESULT TellSelection(int32_t* start, int32_t* end) const;

    void Copy() const;
    void Paste();

    LRESULT TakeInput(uint32_t message, WPARAM wParam, LPARAM lParam);
    void TakeCharacter(char character);
    void TakeKey(int32_t key);
    void Erase(int32_t from, int32_t to);
    int32_t WordBefore(int32_t place) const;
    int32_t WordAfter(int32_t place) const;
    void SelectWord();

    bool IsThirdPress(PixelPoint point) const; // soon after a double click, and where that was
    void Press(PixelPoint point);
    void Drag(PixelPoint point);
    void EndDrag();

    void EnterFocus();
    void LeaveFocus();
    void Blink();

    int32_t TextStart(const TextRuler& ruler, const std::string& text) const; // x of the first character
    int32_t PlaceAt(PixelPoint point) const;
    PixelRect CaretRect() const;
    void ShowCaret();

    void Paint(DeviceContext dc, const PixelRect& area) override;

    int32_t anchor = 0, caret = 0;                          // the selection lies between them
    std::optional<std::pair<std::string, int32_t>> earlier; // text and caret before the user's last change
    // -1 matches no place, so the next change begins an undo step of its own.
    int32_t stepEnd = -1; // where the last change ended; single characters from there on belong to it
    int32_t scrolled = 0; // pixels of the text that lie left of the field
    bool caretShows = false;
    bool isDragging = false;
    PixelPoint pointer;                  // at the last press, and while dragging
    std::optional<uint32_t> secondPress; // when the last double click was
};

LRESULT Edit::Take(uint32_t message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case WM_NCCREATE:
        SinkBorder();
        break;
    case WM_SETTEXT:
        return SetText(FromParam<const char*>(lParam));
    case EM_GETSEL:
        return TellSelection(FromParam<int32_t*>(wParam), FromParam<int32_t*>(lParam));
    case EM_SETSEL:
        Select(static_cast<int32_t>(wParam), static_cast<int32_t>(lParam));
        return 0;

    case WM_COPY:
        Copy();
        return 0;
    case WM_CUT:
        // Copied first, because the removal below also ends the selection. With nothing selected
        // neither step does anything.
        Copy();
        [[fallthrough]];
    case WM_CLEAR:
        Insert("");
        return 0;
    case WM_PASTE:
        Paste();
        return 0;

    case WM_SETFOCUS:
        EnterFocus();
        return 0;
    case WM_KILLFOCUS:
        LeaveFocus();
        return 0;
    case WM_GETDLGCODE:
        return DLGC_WANTARROWS | DLGC_WANTCHARS | DLGC_HASSETSEL;
    }
    return TakeInput(message, wParam, lParam);
}

LRESULT Edit::TakeInput(uint32_t message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case WM_CHAR:
        TakeCharacter(static_cast<char>(wParam));
        return 0;
    case WM_UNICHAR: {
        std::string character;
        AppendUtf8(character, static_cast<char32_t>(wParam));
        Insert(FromDesktop(character));
        return 0;
    }
    case WM_KEYDOWN:
        TakeKey(static_cast<int32_t>(wParam));
        // Not a return: the base class gets the key as well.
        break;
    case WM_LBUTTONDOWN:
        if (TakeFocus())
            IsThirdPress(PointOf(lParam)) ? Select(0, -1) : Press(PointOf(lParam));
        return 0;
    case WM_LBUTTONDBLCLK:
        // The first press of the double click has already put the caret under the pointer, and
        // SelectWord starts from there.
        if (TakeFocus())
            SelectWord();
        secondPress = GetTickCount();
        return 0;
    case WM_MOUSEMOVE:
        if (isDragging)
            Drag(PointOf(lParam));
        return 0;
    case WM_LBUTTONUP:
    case WM_CAPTURECHANGED:
        EndDrag();
        return 0;
    case WM_TIMER:
        // The scroll timer repeats the drag at the last known point. Each scrolling brings another
        // character under that point, so the selection goes on growing while the pointer rests
        // beside the field.
        if (wParam == kCaretTimer)
            Blink();
        else if (isDragging)
            Drag(pointer);
        return 0;
    }
    return ControlBase::Take(message, wParam, lParam);
}

// The text.

void Edit::Copy() const
{
    // A bare caret leaves the clipboard as it was.
    if (Start() < End())
        CurrentScreen().OfferClipboard({{kTextType, ShownAsUtf8(Selection())}});
}

// Only the first line of it.
void Edit::Paste()
{
    PastedData pasted;
    const std::string text = FromDesktop(pasted.Read(kTextType));
    // Asked after Read, whose outcome it tells. A timeout is the one failure that beeps.
    if (pasted.Failure() == ETIMEDOUT)
        MessageBeep(0);
    if (!text.empty())
        Insert(text.substr(0, text.find_first_of("\r\n")));
}

// The parent hears of a change before it is drawn, and once it is.
void Edit::Store(const std::string& text, int32_t place)
{
    // Straight to the default procedure: sent to the window, the message would come back to
    // SetText, which drops the undo state and calls Store again.
    DefWindowProcA(window, WM_SETTEXT, 0, AsParam(text.c_str()));
    // Set before the parent hears anything, so that a parent asking for the selection gets places
    // that fit the new text.
    anchor = caret = place;
    TellParent(EN_UPDATE);
    ShowCaret();
    TellParent(EN_CHANGE);
}

LRESULT Edit::SetText(const char* text)
{
    // A text set by the program starts afresh, without scrolling or undo. A null text counts as
    // empty, and one that is too long is cut, whereas Insert refuses it whole.
    scrolled = 0;
    earlier.reset();
    stepEnd = -1;
    Store(std::string(text ? text : "").substr(0, kLongest), 0);
    return true;
}

void Edit::Insert(const std::string& added)
{
    std::string text = Text();
    if ((added.empty() && Start() == End()) || text.size() + added.size() > kLongest)
        return;
    const int32_t start = Start(), end = End(), addedSize = static_cast<int32_t>(added.size());
    // The sum is 1 for one byte put in at a bare caret or one byte taken out. Typing over a
    // selection, or a code of several bytes, gives more and is a change of its own.
    const bool isStep = addedSize + end - start == 1; // one character typed or erased
    // Typing "abc" into an empty field notes the empty text at "a" and sets stepEnd to 1; "b"
    // starts at 1 and "c" at 2, so the note stays and one Undo removes all three. A Backspace
    // right after them ends at 3 and joins them too.
    if (!isStep || (start != stepEnd && end != stepEnd))
        earlier = {text, caret};
    stepEnd = start + addedSize;
    text.replace(start, end - start, added);
    Store(text, stepEnd);
}

void Edit::Undo()
{
    if (!earlier)
        return;
    // The present text and caret take the place of those restored, which is why a second Undo
    // brings the change back.
    const auto [text, place] = std::exchange(*earlier, {Text(), caret});
    stepEnd = -1;
    Store(text, place);
}

void Edit::Select(int32_t from, int32_t to)
{
    const auto length = static_cast<int32_t>(Text().size());
    // Negative places mean the end, larger ones are cut to it: with five bytes, 0 and -1 select
    // everything, 2 and 9 select from 2 to 5.
    const auto place = [&](int32_t value) { return value < 0 ? length : std::min(value, length); };
    anchor = place(from);
    caret = place(to);
    ShowCaret();
}

LRESULT Edit::TellSelection(int32_t* start, int32_t* end) const
{
    if (start)
        *start = Start();
    if (end)
        *end = End();
    return PackHalves(Start(), End());
}

// Keys.

void Edit::TakeCharacter(char character)
{
    switch (character) {
    case kBackspace:
        Erase(PlaceBefore(caret), caret);
        break;
    case kSelectAll:
        if (GetKeyState(VK_SHIFT) >= 0)
            Select(0, -1);
        break;
    case kCopy:
        // Sent as a message and not called directly, so that a subclass of the window sees it;
        // likewise for pasting and cutting.
        SendMessageA(window, WM_COPY, 0, 0);
        break;
    case kPaste:
        SendMessageA(window, WM_PASTE, 0, 0);
        break;
    case kCut:
        SendMessageA(window, WM_CUT, 0, 0);
        break;
    case kUndo:
        Undo();
        break;
    default:
        // Without the cast, codes from 0x80 on would be negative where char is signed, and would
        // be dropped like control characters.
        if (static_cast<uint8_t>(character) >= ' ')
            Insert({character});
    }
}

// The selection, or what lies between the two places when nothing is selected.
void Edit::Erase(int32_t from, int32_t to)
{
    // The range is made the selection, since that is what Insert replaces. Equal places, as with
    // Backspace at the start or Delete at the end, change nothing.
    if (Start() == End()) {
        if (from == to)
            return;
        anchor = from;
        caret = to;
    }
    Insert("");
}

void Edit::TakeKey(int32_t key)
{
    const bool extends = GetKeyState(VK_SHIFT) < 0, isControlDown = GetKeyState(VK_CONTROL) < 0;
    const auto length = static_cast<int32_t>(Text().size());
    int32_t target = caret;
    switch (key) {
    case VK_LEFT:
    case VK_UP:
        // Without Shift or Ctrl an arrow first gives up the selection and goes to its edge: with 2
        // to 5 selected, Left goes to 2 and Right to 5.
        target = isControlDown ? WordBefore(caret) : extends || Start() == End() ? PlaceBefore(caret) : Start();
        break;
    case VK_RIGHT:
    case VK_DOWN:
        target = isControlDown ? WordAfter(caret) : extends || Start() == End() ? PlaceAfter(caret) : End();
        break;
    case VK_HOME:
        target = 0;
        break;
    case VK_END:
        target = length;
        break;
    case VK_DELETE:
        return extends ? void(SendMessageA(window, WM_CUT, 0, 0)) : Erase(caret, PlaceAfter(caret));
    case VK_INSERT:
        if (extends || isControlDown)
            SendMessageA(window, extends ? WM_PASTE : WM_COPY, 0, 0);
        return;
    default:
        return;
    }
    target = std::clamp(target, 0, length);
    // With Shift the anchor stays and the selection stretches; otherwise both ends meet and
    // nothing is selected.
    Select(extends ? anchor : target, target);
}

int32_t Edit::PlaceAfter(int32_t place) const
{
    const std::string text = Text();
    std::string_view rest = std::string_view(text).substr(place);
    if (!rest.empty())
        TakeNameCharacter(rest);
    // TakeNameCharacter shortens `rest` by one character from the front, so what remains tells the
    // place. At the end of the text the answer is its length.
    return static_cast<int32_t>(text.size() - rest.size());
}

int32_t Edit::PlaceBefore(int32_t place) const
{
    const std::string text = Text();
    size_t before = 0;
    // Characters are taken from the front, so the walk starts at 0 and remembers where the last
    // one began. With codes of 1, 3 and 1 bytes and place 5, `before` becomes 0, 1, then 4.
    for (std::string_view rest = std::string_view(text).substr(0, place); !rest.empty(); TakeNameCharacter(rest))
        before = place - rest.size();
    return static_cast<int32_t>(before);
}

int32_t Edit::WordBefore(int32_t place) const
{
    const std::string text = Text();
    // Spaces first, then the word: in "one two " place 8 goes to 7, then to 4. WordAfter takes
    // them the other way round, from 0 to 3, then 4, so both stop where a word begins.
    while (place > 0 && text[place - 1] == ' ')
        --place;
    while (place > 0 && text[place - 1] != ' ')
        --place;
    return place;
}

int32_t Edit::WordAfter(int32_t place) const
{
    const std::string text = Text();
    const auto length = static_cast<int32_t>(text.size());
    while (place < length && text[place] != ' ')
        ++place;
    while (place < length && text[place] == ' ')
        ++place;
    return place;
}

// The mouse.

void Edit::SelectWord()
{
    const std::string text = Text();
    int32_t start = caret, end = caret;
    while (start > 0 && text[start - 1] != ' ')
        --start;
    while (end < static_cast<int32_t>(text.size()) && text[end] != ' ')
        ++end;
    Select(start, end);
}

bool Edit::IsThirdPress(PixelPoint point) const
{
    // `pointer` still holds the point of the first press, as the double click does not change it.
    const PixelPoint apart = point - pointer;
    return secondPress && GetTickCount() - *secondPress <= GetDoubleClickTime() &&
           std::abs(apart.x) <= GetSystemMetrics(SM_CXDOUBLECLK) &&
           std::abs(apart.y) <= GetSystemMetrics(SM_CYDOUBLECLK);
}

void Edit::Press(PixelPoint point)
{
    const int32_t place = PlaceAt(point);
    Select(GetKeyState(VK_SHIFT) < 0 ? anchor : place, place);
    pointer = point;
    isDragging = true;
    // With the capture, moves and the release reach the field even when the pointer has left it.
    SetCapture(window);
    SetTimer(window, kScrollTimer, kScrollInterval, nullptr);
}

void Edit::Drag(PixelPoint point)
{
    pointer = point;
    // An unchanged place is passed over; otherwise each tick of the scroll timer would redraw the
    // field and restart the blinking.
    if (const int32_t place = PlaceAt(point); place != caret)
        Select(anchor, place);
}

void Edit::EndDrag()
{
    // The flag is cleared before the capture is released, so a WM_CAPTURECHANGED caused by that
    // finds nothing left to do.
    if (!std::exchange(isDragging, false))
        return;
    KillTimer(window, kScrollTimer);
    if (GetCapture() == window)
        ReleaseCapture();
}

// The focus.

void Edit::EnterFocus()
{
    ShowCaret();
    TellParent(EN_SETFOCUS);
}

void Edit::LeaveFocus()
{
    EndDrag();
    KillTimer(window, kCaretTimer);
    Redraw();
    // Last, because the parent may give the focus back at once: the caret timer started by that
    // must not be stopped afterwards.
    TellParent(EN_KILLFOCUS);
}

void Edit::Blink()
{
    caretShows = !caretShows;
    const PixelRect rect = CaretRect();
    InvalidateRect(window, &rect, false);
}

// Places.

int32_t Edit::TextStart(const TextRuler& ruler, const std::string& text) const
{
    const int32_t room = Area().Width() - 2 * kMargin, rest = room - ruler.WidthOf(text);
    const uint32_t side = Style() & (ES_CENTER | ES_RIGHT);
    if (rest <= 0 || !side)
        return kMargin - scrolled;
    // In a field 100 wide the room is 94. A text of 40 leaves 54 and starts at 30 when centred, at
    // 56 when on the right, where the one pixel less keeps room for the caret behind it.
    return kMargin + (side == ES_CENTER ? rest / 2 : rest - 1);
}

int32_t Edit::PlaceAt(PixelPoint point) const
{
    const TextRuler ruler(window);
    const std::string text = Text();
    return ruler.PlaceAt(text, point.x - TextStart(ruler, text));
}

PixelRect Edit::CaretRect() const
{
    const TextRuler ruler(window);
    const std::string text = Text();
    const int32_t x = TextStart(ruler, text) + ruler.WidthOf(std::string_view(text).substr(0, caret));
    const int32_t height = ruler.LineHeight();
    return RectAt({x, (Area().Height() - height) / 2}, {1, height});
}

// Brings it into view and begins to blink anew.
void Edit::ShowCaret()
{
    const TextRuler ruler(window);
    const std::string text = Text();
    // One pixel of the room is kept for the caret itself. In a field 100 wide it is 93: a caret at
    // 200 scrolls to 107, and going back to 50 scrolls to 27, so that a quarter of the room shows
    // what stands before it.
    const int32_t room = std::max(1, Area().Width() - 2 * kMargin - 1), width = ruler.WidthOf(text);
    const int32_t place = ruler.WidthOf(std::string_view(text).substr(0, caret));
    if (place > scrolled + room)
        scrolled = place - room;
    if (place < scrolled)
        scrolled = std::max(0, place - room / 4);
    // After a text has become shorter this pulls it back, so that no needless gap stays on the
    // right.
    scrolled = std::min(scrolled, std::max(0, width - room));
    Redraw();

    if (GetFocus() != window)
        return;
    caretShows = true;
    // Setting the timer again starts its interval anew, which keeps the caret visible while
    // someone types.
    SetTimer(window, kCaretTimer, GetCaretBlinkTime(), nullptr);
    const PixelRect rect = CaretRect();
    SetTextInputPlace(window, &rect);
}

// Painting.

void Edit::Paint(DeviceContext dc, const PixelRect& area)
{
    // Comes before any text, since asking for the background also gives the context its text
    // colours.
    FillRect(dc, &area,
             IsEnabled() ? AskForBackground(dc, WM_CTLCOLOREDIT, COLOR_WINDOW)
                         : AskForBackground(dc, WM_CTLCOLORSTATIC, COLOR_BTNFACE));
    const TextRuler ruler(window);
    const std::string text = Text();
    const int32_t start = TextStart(ruler, text);
    const bool hasFocus = GetFocus() == window;
    const auto placeOf = [&](int32_t place) { return start + ruler.WidthOf(std::string_view(text).substr(0, place)); };
    // Drawn whole each time, so that no character moves when it is selected.
    const auto drawText = [&](PixelRect within) {
        within = Intersection(within, area.Inset(kMargin - 1, 0));
        const RegionHandle clip = CreateRectRgn(within.left, within.top, within.right, within.bottom);
        SelectClipRgn(dc, clip);
        // SelectClipRgn works with a copy, so the region can go at once.
        DeleteObject(clip);
        TextOutA(dc, start, (area.Height() - ruler.LineHeight()) / 2, text.data(), static_cast<int32_t>(text.size()));
        SelectClipRgn(dc, nullptr);
    };
    drawText(area);
    if (Start() < End() && hasFocus) {
        // Taken for its top and bottom; the sides are replaced and kept within the same edges that
        // drawText clips to.
        PixelRect selection = CaretRect();
        selection.left = std::max(placeOf(Start()), kMargin - 1);
        selection.right = std::min(placeOf(End()), area.right - kMargin + 1);
        FillRect(dc, &selection, GetSysColorBrush(COLOR_HIGHLIGHT));
        SetTextColor(dc, GetSysColor(COLOR_HIGHLIGHTTEXT));
        drawText(selection);
    }
    if (hasFocus && caretShows) {
        const PixelRect rect = CaretRect();
        FillRect(dc, &rect, GetSysColorBrush(COLOR_WINDOWTEXT));
    }
}

} // namespace

void RegisterEditClass()
{
    // Without CS_DBLCLKS no double click would arrive, and selecting a word or, by a third press,
    // the whole text depends on it.
    RegisterControlClass<Edit>("EDIT", CS_DBLCLKS, IDC_IBEAM);
}
