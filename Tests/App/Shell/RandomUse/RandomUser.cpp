/*
 * Plays a random user by looking at the windows as they are and queuing mouse, key and desktop
 * events on the scripted screen. TakeStep makes one step: it fills up the answers for system
 * dialogs, turns to a modal dialog if there is one, and otherwise draws an action by weight.
 * BackOut is the other way in, and only tries to leave what is open. Actions that find nothing to
 * work on fall back on the menu, and the menu on BackOut. Places are picked when a step is queued,
 * from the screen as it is then, and lastStep gathers a description for the trace.
 */
#include "Tests/App/Shell/RandomUse/RandomUser.h"

#include "App/Framework/Dialogs/ProgressDialog.h"
#include "App/Framework/Services/Keyboard.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/Framework/Windows/PaletteFrame.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "App/Shell/Palettes/ToolPalette.h"
#include "Resources/Dialogs/ArtworkItems.h"
#include "Resources/MenuCommandId.h"

#include <filesystem>
#include <set>

namespace {

constexpr uint32_t kHoldingTime = 450; // milliseconds after which a press is no click any more
constexpr size_t kPlacesRemembered = 12;
constexpr uint32_t kPaper = 0xFFFFFF;

// A menu item that can be chosen now, with the keys that lead to it from the menu bar, in the
// order of pressing.
struct MenuChoice {
    uint32_t command;
    std::string text;
    std::vector<std::string> keys;
};

// What changes the selected things, or brings some.
bool IsWork(uint32_t command)
{
    // Both ranges go by the order of the command numbers, ends included: a command numbered in
    // between counts as work without being named here.
    return (command >= kMenuUndo && command <= kMenuAlignInPlane) ||
           (command >= kMenuCustomColors && command <= kMenuReleaseClipGroup);
}

// What builds something, or takes it back, is worth more steps than what ends the work. All else loses its appeal each
// time: many items are seldom there to be chosen, and then they should be.
double WeightOf(uint32_t command, int timesChosen)
{
    // The weights are relative, and those named here do not fall with use. At 0.03, leaving is
    // drawn about once for every 33 times that one of the commands at 1 is.
    switch (command) {
    case kMenuUndo:
    case kMenuRedo:
    case kMenuSelectAll:
    case kMenuMapArtwork:
    case kMenuGroup:
    case kMenuUngroup:
    case kMenuEditArtwork:
    case kMenuCreateOutlines:
    case kMenuJoinPaths:
    case kMenuMakeCompound:
    case kMenuReleaseCompound:
    case kMenuMakeClipGroup:
    case kMenuReleaseClipGroup:
        return 1;
    case kMenuSave: // these four try what is drawn in the windows of objects, and not applied
    case kMenuClear:
    case kMenuNewArtwork:
    case kMenuNextWindow:
        return 0.4;
    case kMenuExit:
    case kMenuCloseAll:
        return 0.03;
    default:
        // Unnamed work weighs 1, 1/2, 1/3 as it is chosen again. Other commands fall with the
        // square, 0.5, 0.125, 0.056, and help starts lower, at 0.1.
        const bool isHelp = command >= kMenuHelpIntroduction && command <= kMenuHelpOnHelp;
        const double times = 1 + timesChosen;
        return IsWork(command) ? 1 / times : (isHelp ? 0.1 : 0.5) / (times * times);
    }
}

// Items without an access key are reached by the arrows.
void ListChoices(MenuHandle menu, const std::vector<std::string>& keysSoFar, std::vector<MenuChoice>& choices)
{
    // The way by arrows grows by one Down with each item that has a text, gray ones included. This
    // takes the first item to be selected when the menu opens: the third item of a menu opened by
    // Alt+F is reached by Alt+F, Down, Down, Enter.
    std::vector<std::string> byArrows = keysSoFar;
    for (int32_t position = 0; position < GetMenuItemCount(menu); ++position) {
        char characters[128] = "";
        GetMenuStringA(menu, position, characters, sizeof characters, MF_BYPOSITION);
        const std::string text = characters;
        // Separators have no text. The arrows pass over them, so they add no Down.
        if (text.empty())
            continue;
        const size_t mark = text.find('&');
        std::vector<std::string> keys = mark == std::string::npos ? byArrows : keysSoFar;
        // Only the bar needs Alt. For "&File" with "&Open" in it the keys are Alt+F and then O.
        keys.push_back(mark == std::string::npos ? "Enter"
                                                 : (keysSoFar.empty() ? "Alt+" : "") + text.substr(mark + 1, 1));
        byArrows.push_back("Down");

        const uint32_t command = GetMenuItemID(menu, position);
        if (const MenuHandle submenu = GetSubMenu(menu, position))
            ListChoices(submenu, keys, choices);
        else if (!(GetMenuState(menu, position, MF_BYPOSITION) & (MF_GRAYED | MF_DISABLED)))
            choices.push_back({command, text, keys});
    }
}

// From the top of the stacking order down, so the first one is in front. With no parent these are
// the top-level windows. Hidden and disabled ones are left out, as they take no input.
std::vector<WindowHandle> VisibleChildrenOf(WindowHandle parent)
{
    std::vector<WindowHandle> children;
    for (WindowHandle child = GetTopWindow(parent); child; child = GetWindow(child, GW_HWNDNEXT))
        if (IsWindowVisible(child) && IsWindowEnabled(child))
            children.push_back(child);
    return children;
}

// At any depth, without the texts that take no clicks.
void ListControls(WindowHandle parent, std::vector<WindowHandle>& controls)
{
    for (const WindowHandle child : VisibleChildrenOf(parent)) {
        // A static with a text is passed over, but the controls inside it are still listed.
        if (!IsOfClass(child, "static") || TextOf(child).empty())
            controls.push_back(child);
        ListControls(child, controls);
    }
}

std::string Describe(PixelPoint point)
{
    return std::to_string(point.x) + ',' + std::to_string(point.y);
}

} // namespace

void RandomUser::TakeStep()
{
    // Cleared first, as the actions add to it piece by piece with Note.
    lastStep.clear();
    PrepareAnswers();
    // The long pause keeps a click from being taken together with one of the step before as a
    // double click. One step in eight follows after 40 milliseconds, to try just that.
    Script().After(OneIn(8) ? 40 : 600);
    // This goes before all else, because a disabled frame takes none of the actions below.
    if (const WindowHandle dialog = ModalDialog())
        return UseModalDialog(dialog);
    // While a text is being edited a third of the steps type into it; the others do what they
    // would at any time, and so interrupt the editing.
    if (const ViewWindow* const view = AsViewWindow(program.app->currentWindow);
        view && view->IsEditingText() && OneIn(3))
        return TypeText();

    const struct {
        int weight;
        void (RandomUser::*take)();
    } steps[] = {
        {26, &RandomUser::ChooseFromMenu}, {12, &RandomUser::ChooseTool},
        {28, &RandomUser::UseToolInView},  {18, &RandomUser::UsePalette},
        {5, &RandomUser::UseWindowPart},   {2, &RandomUser::MoveWindowByFrame},
        {4, &RandomUser::PressKey},        {3, &RandomUser::TypeText},
        {1, &RandomUser::TurnWheel},       {1, &RandomUser::LetDesktopInterfere},
    };
    // The weights have to add up to 100, or some lots would end without a step. A lot of 30 is 4
    // after the menu's 26 and -8 after the tool's 12, so a tool is chosen.
    int lot = Between(0, 99);
    for (const auto& step : steps)
        if (lot -= step.weight; lot < 0)
            return (this->*step.take)();
}

void RandomUser::BackOut()
{
    lastStep = "backs out";
    // Backing out may itself lead to a question for a file, for instance when a closing document
    // is to be saved.
    PrepareAnswers();
    if (const ProgressDialog* const progress = ProgressDialog::Current()) {
        // Work with a progress dialog is stopped by the buttons of that dialog, and no key is
        // sent.
        for (const WindowHandle control : VisibleChildrenOf(progress->handle))
            if (IsOfClass(control, "button"))
                Script().After(10).Click(MiddleOf(control));
        return;
    }
    Script().After(100).KeyDown(VK_ESCAPE).After(100).KeyUp(VK_ESCAPE);
    // Enter follows half the time, for a dialog that Esc does not end. Sending it each time could
    // confirm the same thing over and over.
    if (const WindowHandle dialog = ModalDialog(); dialog && OneIn(2))
        Script().After(100).Key("Enter");
}

// The system's dialogs never come: through them the user could reach any file of the machine.
void RandomUser::PrepareAnswers()
{
    constexpr size_t kAnswersAhead = 8;
    ShellScript& shell = program.shell;
    // The set puts the names in order. A directory is listed in no particular order, and the same
    // seed has to pick the same name each time. The four fixed names allow for files that are not
    // there yet.
    std::set<std::string> sorted = {"a", "b", "c.lm", "d.tif"};
    for (const auto& entry : std::filesystem::directory_iterator(program.folder.Real("")))
        if (const std::string name = entry.path().filename(); entry.is_regular_file() && name != "registry")
            sorted.insert(name);
    const std::vector<std::string> names(sorted.begin(), sorted.end());

    // Both queues are filled up to eight before each step, since one step may lead to several
    // dialogs. Answers left from earlier steps stay in front.
    while (shell.fileAnswers.size() < kAnswersAhead)
        shell.fileAnswers.push_back({OneIn(8) ? "" : program.folder.Program(OneOf(names)), uint32_t(Between(1, 7))});
    while (shell.printerAnswers.size() < kAnswersAhead)
        shell.printerAnswers.push_back({!OneIn(4), {}, {}});
}

WindowHandle RandomUser::ModalDialog() const
{
    // A modal dialog disables the frame, so an enabled frame means that there is none. Otherwise
    // the frontmost window that takes input is used; there may be none, and then the step goes on
    // as if no dialog were open.
    if (IsWindowEnabled(program.app->frameWindow))
        return nullptr;
    const std::vector<WindowHandle> usable = VisibleChildrenOf(nullptr);
    return usable.empty() ? nullptr : usable.front();
}

void RandomUser::UseModalDialog(WindowHandle dialog)
{
    Note("in \"" + TextOf(dialog) + '"');
    // Keys need an active window to go to, so the program is activated first when it has none.
    if (!GetActiveWindow())
        Script().Add({.kind = ScreenEvent::kActivated});
    // Of all steps in a dialog 4 in 15 press Enter and 1 in 15 Esc, 1 in 12 presses some other
    // key, and the remaining 7 in 12 use a control.
    if (OneIn(3)) {
        const char* const key = OneIn(5) ? "Esc" : "Enter";
        Note(key);
        Script().Key(key);
    } else if (OneIn(8)) {
        PressKey();
    } else {
        UseControlOf(dialog);
    }
}

void RandomUser::ChooseFromMenu()
{
    const MenuHandle bar = program.app->menuBar.Handle();
    // The program sets the state of its items on this message. Without it ListChoices would read
    // what was gray when a menu was last opened.
    SendMessageA(program.app->frameWindow, WM_INITMENU, AsParam(bar), 0);
    std::vector<MenuChoice> choices;
    ListChoices(bar, {}, choices);
    if (choices.empty())
        return BackOut();
    std::vector<double> weights;
    for (const MenuChoice& choice : choices)
        weights.push_back(WeightOf(choice.command, timesChosen[choice.command]));
    // The draw returns an index into weights, which is why the weights have to be in the order of
    // the choices.
    const MenuChoice& choice = choices[std::discrete_distribution<size_t>(weights.begin(), weights.end())(random)];
    ++timesChosen[choice.command];
    Note("chooses " + choice.text);
    for (const std::string& key : choice.keys)
        Script().After(10).Key(key);
}

// A held cell offers its variants to the right.
void RandomUser::ChooseTool()
{
    const ToolPalette* const palette = program.app->currentToolPalette;
    if (!palette || !palette->IsVisible())
        return ChooseFromMenu();
    // Any point of the palette will do, borders between the cells included.
    const PixelPoint cell = PlaceIn(palette->handle);
    Note("picks the tool at " + Describe(cell));
    // A slow drag holds the button for kHoldingTime before it moves, which is long enough for the
    // variants to appear. It then goes up to 120 pixels to the right and hardly up or down.
    if (OneIn(3))
        DragSlowly(cell, {cell.x + Between(0, 120), cell.y + Between(-10, 10)});
    else if (OneIn(8))
        Script().Click(cell).After(50).Click(cell);
    else
        Script().Click(cell);
}

void RandomUser::UseToolInView()
{
    if (!AsViewWindow(program.app->currentWindow))
        return ChooseFromMenu();
    std::vector<int32_t> held;
    // Each key is drawn by itself, so several can be held together. Space is held less often than
    // the others, once in 25.
    for (const int32_t key : {VK_SHIFT, VK_CONTROL, VK_MENU, VK_SPACE})
        if (OneIn(key == VK_SPACE ? 25 : 8))
            held.push_back(key);
    for (const int32_t key : held) {
        Note("holds " + std::to_string(key));
        Script().KeyDown(key);
    }
    for (int32_t gestures = OneIn(4) ? Between(2, 4) : 1; gestures > 0; --gestures) {
        // The start gets a statement of its own: the order in which arguments are evaluated is
        // left to the compiler, and one seed should give the same gesture with each of them.
        const PixelPoint from = PlaceInView();
        Gesture(from, OneIn(15) ? PlaceElsewhere() : PlaceInView());
        Script().After(gestures > 1 ? 600 : 10);
    }
    // The keys that went down come up within the same step, so none stays held for the next one.
    for (const int32_t key : held)
        Script().KeyUp(key);
}

void RandomUser::UsePalette()
{
    std::vector<WindowHandle> palettes = VisibleChildrenOf(nullptr);
    const Window* const tools = program.app->currentToolPalette;
    // The tool palette is left to ChooseTool. Other top-level windows that take input are not
    // palettes and drop out here too.
    std::erase_if(palettes,
                  [=](WindowHandle each) { return !IsPaletteWindow(each) || (tools && each == tools->handle); });
    if (palettes.empty())
        return ChooseFromMenu();
    // The front palette gets half of the steps to itself, and a share of the other half.
    const WindowHandle palette = OneIn(2) ? palettes.front() : OneOf(palettes);
    Note("in \"" + TextOf(palette) + '"');
    // A palette further back may be covered, so its caption is clicked to raise it before one of
    // its controls is used. The pause keeps the two clicks apart.
    if (palette != palettes.front()) {
        const PixelRect rect = WindowRectOf(palette);
        Script().Click({Between(rect.left + 4, rect.right - 24), rect.top + PaletteCaptionHeight() / 2}).After(600);
    }
    UseControlOf(palette);
    // Only some palettes have this button. Leaving it alone two times in three also tries settings
    // that are changed and not applied.
    if (const WindowHandle apply = GetDlgItem(palette, IDOK); apply && OneIn(3)) {
        Note("and applies it");
        Script().After(50).Click(MiddleOf(apply));
    }
}

// Bars, scroll bars, info boxes, and the windows behind the current one. Drawing is done for the sake of Apply.
void RandomUser::UseWindowPart()
{
    const ViewWindow* const view = AsViewWindow(program.app->currentWindow);
    const Dialog* const bar = view ? view->GetViewBar() : nullptr;
    const WindowHandle apply = bar ? GetDlgItem(bar->handle, kObjectBarApply) : nullptr;
    // Where the bar has the button, three steps in four press it; the fourth goes on to some
    // control of the frame, as in a view without it.
    if (apply && IsOfClass(apply, "button") && !OneIn(4)) {
        Note("applies the artwork");
        Script().Click(MiddleOf(apply));
        return;
    }
    UseControlOf(program.app->frameWindow);
}

void RandomUser::UseControlOf(WindowHandle window)
{
    // The window itself is among the choices, so there is always one, and its bare background is
    // clicked at times.
    std::vector<WindowHandle> controls = {window};
    ListControls(window, controls);
    const WindowHandle control = OneOf(controls);
    const PixelPoint place = PlaceIn(control);
    Note(ClassNameOf(control) + ' ' + std::to_string(GetWindowLongA(control, GWL_ID)) + " \"" + TextOf(control) + '"');

    if (IsEditControl(control)) {
        // End and then Shift+Home select the whole line, so what is typed takes the place of the
        // old text. Half the time no Enter or Tab follows, and the entry is left open for the next
        // step.
        Script().Click(place).After(10).Key("End");
        Script().Key("Shift+Home");
        TypeText();
        if (OneIn(2))
            Script().Key(OneIn(2) ? "Enter" : "Tab");
    } else if (IsOfClass(control, "combobox")) {
        // Home starts from the first entry, whatever was chosen before: three times Down then
        // picks the fourth. With more than the list holds, it stays at the last.
        Script().Click(place).After(10).Key("Home");
        for (int32_t entries = Between(0, 8); entries > 0; --entries)
            Script().Key("Down");
        Script().Key("Enter");
    } else if (IsOfClass(control, "button")) {
        Script().Click(place);
    } else {
        // One gesture in five ends anywhere in the frame, so that a thing is dragged out of its
        // control.
        Gesture(place, PlaceIn(OneIn(5) ? program.app->frameWindow : control));
    }
}

// By its caption, or its size by its corner.
void RandomUser::MoveWindowByFrame()
{
    std::vector<WindowHandle> windows = VisibleChildrenOf(program.app->mdiClient);
    std::ranges::copy_if(VisibleChildrenOf(nullptr), std::back_inserter(windows), IsPaletteWindow);
    if (windows.empty())
        return ChooseFromMenu();
    const WindowHandle window = OneOf(windows);
    const PixelRect rect = WindowRectOf(window);
    // The right and bottom edges lie just outside the window, so three pixels back is within its
    // corner. The other grip is on the caption, eight pixels below the top.
    const PixelPoint grip = OneIn(3) ? PixelPoint{rect.right - 3, rect.bottom - 3}
                                     : PixelPoint{Between(rect.left, rect.right - 1), rect.top + 8};
    Note("grips \"" + TextOf(window) + '"');
    // Gesture may also click here, once or twice, so only 12 grips in 20 really pull at the
    // window.
    Gesture(grip, PlaceIn(program.app->frameWindow));
}

void RandomUser::PressKey()
{
    static const char* const keys[] = {
        "Left",   "Right",  "Up",     "Down",      "Shift+Left", "Shift+Down", "Alt+Up",   "Ctrl+Right", "Home",
        "End",    "PageUp", "Delete", "Backspace", "Enter",      "Esc",        "Space",    "Ctrl+Tab",   "Shift+Tab",
        "Ctrl+Z", "Ctrl+X", "Ctrl+C", "Ctrl+V",    "Ctrl+A",     "Ctrl+F4",    "Shift+F1", "Tab",
    };
    const std::string key = OneOf(keys);
    for (int32_t times = key == "Tab" ? 2 : Between(1, 2); times > 0; --times) { // once would hide the palettes
        Note(key);
        Script().Key(key);
    }
}

void RandomUser::TypeText()
{
    static const char* const usual[] = {"1", "2", "3", "5", "12", "30", "45", "72", "90", "100", "0.5", "-20", "Ag"};
    // One text in five is of these: unfinished numbers, very small and very large ones, a unit,
    // letters beyond ASCII, a format pattern and a long name.
    static const char* const odd[] = {"0",      "360",
                                      "-1",     "0.0001",
                                      "9999",   "99999999",
                                      "1e9",    "-",
                                      ".",      " ",
                                      "2 in",   "Größe (é)",
                                      "%s\\n(", "a name that is longer than anybody would give to a thing"};
    const std::string text = OneIn(5) ? OneOf(odd) : OneOf(usual);
    Note("types \"" + text + '"');
    Script().Type(text);
}

void RandomUser::TurnWheel()
{
    const PixelPoint place = PlaceIn(program.app->frameWindow);
    Note("turns the wheel at " + Describe(place));
    Script().Wheel(place, Between(-3, 3));
}

void RandomUser::LetDesktopInterfere()
{
    // Dropping, resizing and going away get a third of the cases each: the second question is
    // asked only in the two thirds that are left.
    if (OneIn(3)) {
        // SetUp writes the first three, and the last when RANDOM_DOCUMENT is given.
        const std::string file = OneOf(std::array{"sea.lm", "pattern.lm", "picture.bmp", "document.vsc"});
        const PixelPoint place = PlaceElsewhere();
        Note("drops " + file + " at " + Describe(place));
        Script().Add({.kind = ScreenEvent::kFilesDropped, .point = place, .files = {program.folder.Real(file)}});
        return;
    }
    if (OneIn(2)) {
        Note("is given another size");
        // For this event the point carries the new width and height.
        Script().Add({.kind = ScreenEvent::kResized, .point = {Between(800, 1300), Between(600, 900)}});
        return;
    }
    Note("goes to another program and back");
    // The clipboard is filled before the program is left, so it finds the foreign text when it
    // comes back.
    if (OneIn(2))
        Script().OfferFromElsewhere({{"text/plain;charset=utf-8", "From elsewhere"}});
    Script().Add({.kind = ScreenEvent::kDeactivated}).After(100).Add({.kind = ScreenEvent::kActivated});
}

void RandomUser::Gesture(PixelPoint from, PixelPoint to)
{
    // Of twenty gestures six are clicks, two double clicks, two quick drags and ten slow ones. The
    // clicks make no use of the second point.
    const int32_t kind = Between(1, 20);
    if (kind <= 6) {
        Note("clicks " + Describe(from));
        Script().Click(from, OneIn(20) ? VK_RBUTTON : VK_LBUTTON);
    } else if (kind <= 8) {
        Note("clicks twice " + Describe(from));
        Script().Click(from).After(50).Click(from);
    } else if (kind <= 10) {
        Note("flicks " + Describe(from) + " to " + Describe(to));
        Script().Drag(from, to);
    } else {
        DragSlowly(from, to);
    }
}

// Now and then a key comes on the way.
void RandomUser::DragSlowly(PixelPoint from, PixelPoint to)
{
    Note("drags " + Describe(from) + " to " + Describe(to));
    // Zero stands for no key. Esc is among them to abandon a drag halfway; the others change it
    // while it is under way.
    const int32_t key = OneIn(6) ? OneOf(std::array{VK_SHIFT, VK_MENU, VK_CONTROL, VK_ESCAPE}) : 0;
    // The button is held before the first move, so that the program does not take it for a click.
    // The way has a stop in the middle: from 10,10 to 50,30 it is at 30,20, and a key goes down
    // there.
    Script().Move(from).After(10).Press().After(kHoldingTime).Move({(from.x + to.x) / 2, (from.y + to.y) / 2});
    if (key) {
        Note("with " + std::to_string(key));
        Script().After(10).KeyDown(key);
    }
    Script().After(30).Move(to).After(30).Release();
    // The key comes up after the button, so it is still held when the drag ends.
    if (key)
        Script().After(10).KeyUp(key);
}

PixelPoint RandomUser::PlaceIn(WindowHandle window)
{
    const PixelRect client = ClientRectOf(window);
    // The last pixel is one less than the width. A window without any client area gives 0 here and
    // not a range that runs backwards.
    const int32_t x = Between(0, std::max(client.right - 1, 0));
    return PointIn(window, {x, Between(0, std::max(client.bottom - 1, 0))});
}

// Mostly where something may be dropped: in another view or a palette.
PixelPoint RandomUser::PlaceElsewhere()
{
    // The frame is there from the start, so there is a place even with no other view and no
    // palette.
    std::vector<WindowHandle> windows = {program.app->frameWindow};
    program.app->ForAllWindows([&](Window& window) {
        if (const ViewWindow* const view = AsViewWindow(&window); view && view != program.app->currentWindow)
            windows.push_back(view->viewHandle);
    });
    std::ranges::copy_if(VisibleChildrenOf(nullptr), std::back_inserter(windows), IsPaletteWindow);
    return PlaceIn(OneOf(windows));
}

// Near the middle, where new things appear, or where the user has been before; if possible not under a palette, and
// mostly on something.
PixelPoint RandomUser::PlaceInView()
{
    constexpr int32_t kTries = 10, kReach = 150;
    // The current window has to be a view, which UseToolInView makes sure of before it asks for a
    // place.
    const WindowHandle view = AsViewWindow(program.app->currentWindow)->viewHandle;
    const bool wantsThing = !OneIn(3);
    const auto isWanted = [&](PixelPoint place) {
        // The mask leaves only the colour bits of the pixel. One in plain paper colour counts as
        // empty, and anything else as a thing.
        return WindowFromPoint(place) == view && !(wantsThing && (Script().PixelAt(place) & kPaper) == kPaper);
    };
    PixelPoint place;
    // The first place is made without a test, and the tenth is taken even if it is not wanted, so
    // a fully covered or blank view cannot hold up the run.
    for (int32_t tries = 0; tries < kTries && (tries == 0 || !isWanted(place)); ++tries) {
        const int32_t reach = OneIn(2) ? kReach : kReach / 3;
        place = MiddleOf(view);
        place.x += Between(-reach, reach);
        place.y += Between(-reach, reach);
        if (!usedPlaces.empty() && OneIn(3))
            place = OneOf(usedPlaces);
        else if (tries >= kTries / 2)
            place = PlaceIn(view);
    }
    // Noted even when it comes from the list, so places in frequent use are drawn more often. The
    // oldest goes once there are more than twelve.
    usedPlaces.push_back(place);
    if (usedPlaces.size() > kPlacesRemembered)
        usedPlaces.erase(usedPlaces.begin());
    return place;
}
