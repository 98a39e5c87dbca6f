/*
 * Plays a screen without a display, on a clock that moves only when the program waits or polls.
 * The script's methods put events and calls into entries by time; Wait moves the clock to the next
 * entry, and NextEvent hands out what is due. Some time after the last entry the program gets
 * kEnd. Window and clipboard methods keep their state here and queue the events that a desktop
 * would send in answer.
 */
#include "Tests/Platform/Screen/ScriptedScreen.h"

#include "Platform/Kernel/TextCode.h"
#include "Platform/Screen/Keyboard.h"
#include "Tests/Platform/Screen/PngFile.h"

#include <cstdio>
#include <cstdlib>
#include <utility>

static constexpr uint32_t kAfterLastEntry = 10000;
static constexpr uint32_t kLongestPolling = 600000; // after the end: a loop that no input will ever leave

ScriptedScreen::ScriptedScreen(PixelSize size) : frame(size)
{
}

ScriptedScreen& ScriptedScreen::At(uint32_t time)
{
    scriptTime = time;
    return *this;
}

// Counts from now when the script lies behind it, so a call made while the program runs adds
// nothing in the past: with the script at 50 and the clock at 2000, After(10) goes to 2010.
ScriptedScreen& ScriptedScreen::After(uint32_t milliseconds)
{
    return At(std::max(scriptTime, now) + milliseconds);
}

// Click puts Move and Press at the same time, so entries of equal time have to keep the order in
// which they were added. A new entry also takes back an end already declared.
void ScriptedScreen::Insert(uint32_t time, Entry entry)
{
    lastEntry = std::max(lastEntry, time);
    isOver = false;
    entries.emplace(time, std::move(entry));
}

ScriptedScreen& ScriptedScreen::Add(ScreenEvent event)
{
    Insert(scriptTime, {std::move(event), {}});
    return *this;
}

ScriptedScreen& ScriptedScreen::SavePicture(const std::string& path)
{
    // The picture is taken when the clock gets there, not when the script is written.
    return Call([this, path] { WritePng(Picture(), path); });
}

ScriptedScreen& ScriptedScreen::Call(std::function<void()> look)
{
    Insert(scriptTime, {{}, std::move(look)});
    return *this;
}

ScriptedScreen& ScriptedScreen::Move(PixelPoint to)
{
    // Press and Release, which are given no place, use this one; it is the pointer of the script
    // being written, not of the one being played.
    scriptPointer = to;
    return Add({.kind = ScreenEvent::kPointerMove, .point = to});
}

ScriptedScreen& ScriptedScreen::Press(int32_t button)
{
    return Add({.kind = ScreenEvent::kButtonDown, .point = scriptPointer, .button = button});
}

ScriptedScreen& ScriptedScreen::Release(int32_t button)
{
    return Add({.kind = ScreenEvent::kButtonUp, .point = scriptPointer, .button = button});
}

ScriptedScreen& ScriptedScreen::Click(PixelPoint at, int32_t button)
{
    return Move(at).Press(button).After(10).Release(button);
}

ScriptedScreen& ScriptedScreen::Drag(PixelPoint from, PixelPoint to)
{
    constexpr int32_t kSteps = 10;
    Move(from).Press();
    // Multiplies before dividing, so rounding does not add up: over 25 pixels the first step is at
    // 2 and the last exactly at 25.
    for (int32_t i = 1; i <= kSteps; ++i)
        After(10).Move({from.x + (to.x - from.x) * i / kSteps, from.y + (to.y - from.y) * i / kSteps});
    return After(10).Release();
}

ScriptedScreen& ScriptedScreen::Wheel(PixelPoint at, int32_t steps)
{
    Move(at);
    return Add({.kind = ScreenEvent::kWheel, .point = at, .steps = steps});
}

static ScreenEvent KeyEvent(ScreenEvent::Kind kind, int32_t key, const std::string& text)
{
    // Num Lock counts as on for each key of the script.
    ScreenEvent event{.kind = kind, .key = key, .locks = kNumLock, .text = text};
    if (const KeyPlace* place = PlaceOfKey(key)) {
        event.scanCode = place->scanCode;
        event.isExtended = place->isExtended;
    }
    return event;
}

ScriptedScreen& ScriptedScreen::KeyDown(int32_t key, const std::string& text)
{
    return Add(KeyEvent(ScreenEvent::kKeyDown, key, text));
}

ScriptedScreen& ScriptedScreen::KeyUp(int32_t key)
{
    return Add(KeyEvent(ScreenEvent::kKeyUp, key, ""));
}

// The key's code, or 0 for a name that is unknown.
int32_t ScriptedScreen::KeyNamed(const std::string& name)
{
    static const std::map<std::string, int32_t> keys = {
        {"Ctrl", VK_CONTROL},  {"Shift", VK_SHIFT},   {"Alt", VK_MENU},        {"Enter", VK_RETURN},
        {"Esc", VK_ESCAPE},    {"Tab", VK_TAB},       {"Space", VK_SPACE},     {"Backspace", VK_BACK},
        {"Delete", VK_DELETE}, {"Insert", VK_INSERT}, {"Home", VK_HOME},       {"End", VK_END},
        {"PageUp", VK_PRIOR},  {"PageDown", VK_NEXT}, {"Left", VK_LEFT},       {"Right", VK_RIGHT},
        {"Up", VK_UP},         {"Down", VK_DOWN},     {"NumLock", VK_NUMLOCK}, {"Menu", VK_APPS},
    };
    if (const auto found = keys.find(name); found != keys.end())
        return found->second;
    if (name.size() > 1 && name[0] == 'F') {
        const int32_t number = std::atoi(name.c_str() + 1);
        // "F5" gives VK_F1 + 4; "F25" and a word such as "Foo", which atoi reads as 0, give 0.
        return number >= 1 && number <= 24 ? VK_F1 + number - 1 : 0;
    }
    bool shifted = false;
    const KeyPlace* place = name.size() == 1 ? PlaceOfCharacter(name[0], &shifted) : nullptr;
    return place ? place->key : 0;
}

// Presses the modifiers in turn, then the key, and releases them in reverse. Names are all checked
// before the first event is added, so false leaves the script as it was.
bool ScriptedScreen::Key(const std::string& combination, const std::string& text)
{
    std::vector<int32_t> held;
    bool altGr = false, shift = false;
    size_t start = 0;
    // A plus at the start of a name is the key itself: in "Ctrl++" the search stops at the second
    // one, and "+" remains as the key.
    for (size_t plus; (plus = combination.find('+', start)) != std::string::npos && plus > start; start = plus + 1) {
        const std::string name = combination.substr(start, plus - start);
        altGr |= name == "AltGr";
        shift |= name == "Shift";
        if (name != "AltGr" && !KeyNamed(name))
            return false;
        // 0 stands for AltGr, which has no code of its own and is later sent as two keys.
        held.push_back(altGr ? 0 : KeyNamed(name));
    }
    const std::string name = combination.substr(start);
    const int32_t key = KeyNamed(name);
    if (!key)
        return false;

    // The desktop's AltGr is left Ctrl and the extended right Alt.
    ScreenEvent alt = KeyEvent(ScreenEvent::kKeyDown, VK_MENU, "");
    alt.isExtended = true;
    for (int32_t modifier : held)
        if (modifier)
            KeyDown(modifier);
        else
            KeyDown(VK_CONTROL).Add(alt);

    const KeyPlace* place = PlaceOfKey(key);
    const bool types = std::find(held.begin(), held.end(), VK_CONTROL) == held.end() && !altGr;
    // With Ctrl or AltGr a key types nothing unless the caller gives a text; otherwise Shift picks
    // the character, so "Shift+a" types "A".
    const char character = !place || !types ? 0 : shift ? place->shifted : place->plain;
    KeyDown(key, !text.empty() || !character ? text : std::string(1, character)).After(5).KeyUp(key);

    alt.kind = ScreenEvent::kKeyUp;
    for (auto modifier = held.rbegin(); modifier != held.rend(); ++modifier)
        if (*modifier)
            KeyUp(*modifier);
        else
            KeyUp(VK_CONTROL).Add(alt);
    return true;
}

ScriptedScreen& ScriptedScreen::Type(const std::string& text)
{
    // Goes by code points: the bytes between first and the new start of rest are one character.
    // One that an American keyboard lacks comes as text without a key.
    for (std::string_view rest = text; !rest.empty();) {
        const char* const first = rest.data();
        TakeCodePoint(rest);
        const std::string character(first, rest.data());
        bool shifted = false;
        const KeyPlace* place = character.size() == 1 ? PlaceOfCharacter(character[0], &shifted) : nullptr;
        if (!place)
            Add({.kind = ScreenEvent::kText, .text = character});
        else if (shifted)
            KeyDown(VK_SHIFT).KeyDown(place->key, character).KeyUp(place->key).KeyUp(VK_SHIFT);
        else
            KeyDown(place->key, character).KeyUp(place->key);
        After(5);
    }
    return *this;
}

void ScriptedScreen::SendNow(ScreenEvent::Kind kind)
{
    // At the clock's time and not at scriptTime, since it answers something the program does while
    // it runs.
    Insert(now, {{.kind = kind}, {}});
}

uint32_t ScriptedScreen::EndTime() const
{
    return lastEntry + kAfterLastEntry;
}

// Every step of the clock goes through here, also for programs that poll without waiting. Such a
// loop gets isOver first and is aborted when the clock is more than 610000 milliseconds past the
// last entry.
void ScriptedScreen::Advance(uint32_t milliseconds)
{
    now += milliseconds;
    if (improvise && entries.empty() && now > EndTime())
        improvise(true);
    isOver |= entries.empty() && now > EndTime(); // loops that poll see their button released
    if (entries.empty() && now > EndTime() + kLongestPolling) {
        std::fprintf(stderr, "The screen's script is over, and the program still polls for input.\n");
        std::abort();
    }
}

// No real time passes: the clock jumps to the next entry, or by the given time if that is shorter.
void ScriptedScreen::Wait(uint32_t milliseconds)
{
    if (improvise && entries.empty()) {
        improvise(false);
        if (entries.empty()) // it has given the program something else to do
            return;
    }
    const uint32_t next = entries.empty() ? EndTime() : entries.begin()->first;
    // Something is already due, so NextEvent has to be asked before the clock may go on.
    if (next <= now && !entries.empty())
        return;
    // A wait that would pass the end time ends the script without moving the clock. With the last
    // entry at 0 the end is at 10000: at 9800 a wait of 100 goes on, one of 500 is over.
    isOver = entries.empty() && (milliseconds == kForever || now + milliseconds > next);
    // Cannot go below zero: an entry due by now has returned above, and a clock past the end makes
    // the script over.
    if (!isOver)
        Advance(std::min(milliseconds, next - now));
}

void ScriptedScreen::ShowFrame()
{
    // Counts only the frames in which something was painted.
    frames += !frame.Paint(now).empty();
}

bool ScriptedScreen::NextEvent(ScreenEvent& event)
{
    if (frame.DueIn(now) == 0)
        ShowFrame();
    while (!entries.empty() && entries.begin()->first <= now) {
        // Taken out before it is run, because a call may add entries itself.
        const Entry entry = std::move(entries.begin()->second);
        entries.erase(entries.begin());
        if (entry.call) {
            entry.call();
            continue;
        }
        event = entry.event;
        // The time of delivery, which is later than the script's when the program was busy.
        event.time = now;
        // The frame changes size only when the program hears of it, so both agree on the size from
        // then on.
        if (event.kind == ScreenEvent::kResized)
            frame.Resize({event.point.x, event.point.y});
        if (event.kind == ScreenEvent::kActivated || event.kind == ScreenEvent::kDeactivated)
            isActive = event.kind == ScreenEvent::kActivated;
        return true;
    }
    if (!isOver)
        return false;
    // One kEnd for each time the script is found to be over; a program that goes on gets another
    // after its next wait.
    isOver = false; // until the program waits again
    event = {.kind = ScreenEvent::kEnd, .time = now};
    return true;
}

const ScreenPicture& ScriptedScreen::Picture()
{
    // Paints whatever is still waiting for its time, so the picture shows the program's latest
    // state.
    if (frame.DueIn(now) != kForever)
        ShowFrame();
    return frame.Picture();
}

void ScriptedScreen::Resize(PixelSize size, bool maximized)
{
    // Maximizing sends no new size; restoring adds one if it differs from the present.
    SendNow(maximized ? ScreenEvent::kMaximized : ScreenEvent::kRestored);
    if (!maximized && size != Size())
        Insert(now, {{.kind = ScreenEvent::kResized, .point = {size.width, size.height}}, {}});
}

void ScriptedScreen::Show()
{
    isShown = true;
    BringToFront();
}

void ScriptedScreen::Minimize()
{
    // A second call finds it minimized and sends nothing. The state changes at once, the program
    // hears of it with its next events.
    if (std::exchange(isMinimized, true))
        return;
    SendNow(ScreenEvent::kMinimized);
    if (std::exchange(isActive, false))
        SendNow(ScreenEvent::kDeactivated);
}

void ScriptedScreen::BringToFront()
{
    if (std::exchange(isMinimized, false))
        SendNow(ScreenEvent::kRestored);
    if (!std::exchange(isActive, true))
        SendNow(ScreenEvent::kActivated);
}

void ScriptedScreen::SetTextPlace(const PixelRect* caret)
{
    // Null means that there is no caret, and empties the place.
    hasTextPlace = caret;
    textPlace = caret ? *caret : PixelRect{};
}

void ScriptedScreen::OfferClipboard(std::vector<ClipboardItem> items)
{
    clipboard = std::move(items);
    clipboardOwner = OtherProgram::kAnswers;
    // Lets who kept the old number see that the content is new.
    ++clipboardNumber;
}

void ScriptedScreen::OfferFromElsewhere(std::vector<ClipboardItem> items, OtherProgram owner)
{
    OfferClipboard(std::move(items));
    // Has to follow OfferClipboard, which sets the owner to one that answers.
    clipboardOwner = owner;
    SendNow(ScreenEvent::kClipboardCame);
}

std::vector<std::string> ScriptedScreen::ClipboardTypes()
{
    std::vector<std::string> types;
    // A silent owner does not even tell its types, so the list is empty as for an empty clipboard.
    if (IsClipboardSilent())
        return types;
    for (const ClipboardItem& item : clipboard)
        types.push_back(item.type);
    return types;
}

std::string ScriptedScreen::ClipboardData(const std::string& type, const GivenUp& isGivenUp)
{
    // A slow owner answers if the caller can be asked and has not given up; from then on it counts
    // as one that answers. Without such a question it stays slow.
    if (clipboardOwner == OtherProgram::kIsSlow && isGivenUp && !isGivenUp())
        clipboardOwner = OtherProgram::kAnswers;
    if (IsClipboardSilent())
        return "";
    for (ClipboardItem& item : clipboard)
        if (item.type == type)
            return item.Data();
    return "";
}
