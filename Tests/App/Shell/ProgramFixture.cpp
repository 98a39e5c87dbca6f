/*
 * Runs the whole program under a scripted screen and gives tests the actions of a user. Start
 * builds the application and End takes it down; in between, input is put into the script at the
 * present time and Wait handles messages until it has taken effect. Modal dialogs run loops of
 * their own, so a timer set by Start looks for them and hands each new one to the next action
 * queued by InNextDialog. For this reason actions must be queued before the step that opens the
 * dialog.
 */
#include "Tests/App/Shell/ProgramFixture.h"

#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/Views/Artwork/ObjectWindow.h"
#include "Platform/Shell/Exchange/Ole.h"
#include "Tests/App/Framework/FrameworkFixture.h"

constexpr uint32_t kDragTime = 200; // milliseconds; the script's drag takes half of it
constexpr uint32_t kLookingPause = 10;

// The timer procedure gets no pointer of the test's, so it finds the fixture here. There can be
// only one running at a time.
static ProgramFixture* running = nullptr;

// Ends the program before looking at the queue, as leaving may still bring up a dialog that was
// expected.
ProgramFixture::~ProgramFixture()
{
    if (app)
        End();
    EXPECT_TRUE(dialogActions.empty()) << "a dialog that was expected has not come";
}

void ProgramFixture::Start(const std::string& commandTail)
{
    Restart();
    running = this;
    hasQuit = false;
    // Set before the application exists, so that dialogs during the start are noticed too;
    // LookForDialog does nothing while app is null.
    SetTimer(nullptr, 0, kLookingPause, [](WindowHandle, uint32_t, uintptr_t, uint32_t) { running->LookForDialog(); });

    app = makeApplication();
    app->resourceModule = LoadLibraryA("ZVRes.dll");
    app->startupFiles = ParseCommandLine(commandTail);
    OleInitialize(nullptr);
    app->Initialize();
    ASSERT_TRUE(app->StartUp());
    if (Window* const palette = app->FindPalette(kColorPalette)) // it lies where tests click and look
        palette->Hide();
    Wait();
}

void ProgramFixture::End()
{
    app->ForAllWindows([](Window& window) { // newest first: objects, which change their documents, before those
        // Finishing the edit can change the document, so it has to come before the changes are
        // cleared. Otherwise closing would ask whether to save.
        if (ObjectWindow* const drawing = AsObjectWindow(&window))
            drawing->FinishTextEdit();
        window.ClearChanged();
    });
    // A test that has chosen Exit has set the flag already, so it isn't done twice.
    if (!app->quitFlag)
        app->Exit();
    app->WindUp();
    // From here on things go in the reverse order of Start. The application is deleted last, since
    // the handle of its library is still read from it.
    app->Shutdown();
    OleUninitialize();
    FreeLibrary(app->resourceModule);
    app.reset();
}

ScriptedScreen& ProgramFixture::Now()
{
    return screen->At(screen->Milliseconds());
}

// Inside a modal dialog it stands in for that dialog's loop.
void ProgramFixture::Wait(uint32_t milliseconds)
{
    // Time alone doesn't end the loop: messages that are still queued at the end are handled
    // first.
    const uint32_t end = screen->Milliseconds() + milliseconds;
    for (WindowMessage message; !hasQuit;) {
        // Asked anew for each message, as a message may open or close a dialog. A disabled frame
        // window is the sign of a modal one.
        const WindowHandle modal = IsWindowEnabled(app->frameWindow) ? nullptr : GetActiveWindow();
        if (!PeekMessageA(&message, nullptr, 0, 0, PM_REMOVE)) {
            if (screen->Milliseconds() >= end)
                break;
        } else if (message.message == WM_QUIT) {
            hasQuit = true;
        } else if (!modal) {
            app->HandleMessage(message);
        } else if (!IsDialogMessageA(modal, &message)) {
            TranslateMessage(&message);
            DispatchMessageA(&message);
        }
    }
    // Moves the script on to the present, so that what is added next doesn't start in the past.
    Now();
}

void ProgramFixture::RunUntil(const std::function<bool()>& isDone)
{
    for (WindowMessage message; !hasQuit && !isDone();) {
        // Set only while the loop waits for a message and not while one is handled, where a dialog
        // may run its own loop.
        isInOwnLoop = true;
        hasQuit = !GetMessageA(&message, nullptr, 0, 0);
        isInOwnLoop = false;
        if (!hasQuit)
            app->HandleMessage(message);
    }
}

bool ProgramFixture::CanChoose(int16_t command)
{
    // Has the menu brought up to date, as when the user opens it.
    SendMessageA(app->frameWindow, WM_INITMENU, AsParam(app->menuBar.Handle()), 0);
    const uint32_t state = GetMenuState(app->menuBar.Handle(), command, MF_BYCOMMAND);
    return state == kNoMenuItem || app->menuBar.IsItemEnabled(command); // some have only a shortcut
}

std::string ProgramFixture::MenuText(int16_t command)
{
    // Called only for its effect: the texts are brought up to date along with the states.
    CanChoose(command);
    std::string text = app->menuBar.GetItemText(command);
    std::erase(text, '&');
    // Cuts off the shortcut, so that "&Undo Move\tCtrl+Z" becomes "Undo Move". Without a tab the
    // whole text stays.
    return text.substr(0, text.find('\t'));
}

void ProgramFixture::Choose(int16_t command)
{
    ASSERT_FALSE(hasQuit) << "the program has ended, perhaps because its script was over";
    ASSERT_TRUE(CanChoose(command)) << "command " << command << " is gray";
    // Posted and not sent, so that the command runs from the loop in Wait, as it would in use.
    PostMessageA(app->frameWindow, WM_COMMAND, command, 0);
    Wait();
}

// Afterwards enough time passes for the next click not to be a second one.
void ProgramFixture::Click(PixelPoint at)
{
    Now().Click(at);
    Wait(GetDoubleClickTime() + 100);
}

void ProgramFixture::DoubleClick(PixelPoint at)
{
    Now().Click(at).After(50).Click(at);
    Wait(GetDoubleClickTime() + 200);
}

void ProgramFixture::Drag(PixelPoint from, PixelPoint to)
{
    Now().Drag(from, to);
    Wait(kDragTime + GetDoubleClickTime());
}

void ProgramFixture::Hold(const std::string& key)
{
    Now().KeyDown(ScriptedScreen::KeyNamed(key));
    Wait();
}

void ProgramFixture::LetGo(const std::string& key)
{
    Now().KeyUp(ScriptedScreen::KeyNamed(key));
    Wait();
}

// Until then it hears no keys.
void ProgramFixture::ReadQuestion()
{
    constexpr uint32_t kReadingTime = 600;
    const WindowHandle dialog = GetActiveWindow();
    // The exchange notes the dialog, so only the first key in each question has to wait.
    if ((StyleOf(dialog) & DS_QUESTION) && std::exchange(questionRead, dialog) != dialog)
        Wait(kReadingTime);
}

void ProgramFixture::Press(const std::string& combination)
{
    // Comes before Now, so that the key falls after the pause.
    ReadQuestion();
    ASSERT_TRUE(Now().Key(combination)) << "there is no key " << combination;
    Wait();
}

void ProgramFixture::Type(const std::string& text)
{
    constexpr uint32_t kKeyTime = 5;
    Now().Type(text);
    // Allows 5 ms for each character and 50 more, so two digits take 60.
    Wait(static_cast<uint32_t>(text.size()) * kKeyTime + 50);
}

void ProgramFixture::InNextDialog(std::function<void(WindowHandle)> act)
{
    dialogActions.push_back(std::move(act));
}

// Runs every 10 ms, also from the loops of dialogs. It acts on an enabled active window while the
// frame window is disabled, once for each window handle.
void ProgramFixture::LookForDialog()
{
    const WindowHandle dialog = GetActiveWindow();
    const bool isModal = app && app->frameWindow && !IsWindowEnabled(app->frameWindow) && IsWindowEnabled(dialog);
    if (!isModal || takesAnyDialog || std::ranges::count(dialogsSeen, dialog) != 0)
        return;
    // Noted before the action, which may wait and so let the timer call this again for the same
    // dialog.
    dialogsSeen.push_back(dialog);
    if (dialogActions.empty()) {
        ADD_FAILURE() << "unexpected dialog \"" << TextOf(dialog) << "\": " << StaticTextsOf(dialog);
        // Closes the dialog, so that the test fails but doesn't hang.
        PostMessageA(dialog, WM_CLOSE, 0, 0);
        return;
    }
    const auto act = std::move(dialogActions.front());
    // Removed before the call, since the action may open another dialog, whose action must then be
    // first.
    dialogActions.pop_front();
    act(dialog);
}

void ProgramFixture::AnswerAlert(int button)
{
    InNextDialog([=, this](WindowHandle alert) {
        alerts.push_back(StaticTextsOf(alert));
        // Posted, so that the timer's call returns before the alert closes. Its texts are noted
        // first, while it is still there.
        PostMessageA(GetDlgItem(alert, button), BM_CLICK, 0, 0);
    });
}

void ProgramFixture::AnswerFileDialog(const std::string& name, uint32_t formatFromOne)
{
    shell.fileAnswers.push_back({.path = folder.Program(name), .filterIndex = formatFromOne});
}

void ProgramFixture::ClickItem(WindowHandle dialog, int item)
{
    Click(MiddleOf(GetDlgItem(dialog, item)));
}

// The open list has a loop of its own, so all keys are given before the wait.
void ProgramFixture::PickEntry(WindowHandle dialog, int item, int entryFromOne)
{
    constexpr uint32_t kKeyTime = 10;
    SetFocus(GetDlgItem(dialog, item));
    Now().Key("F4");
    screen->After(kKeyTime).Key("Home");
    // Home has chosen the first entry, so the third needs two steps down.
    for (int entry = 1; entry < entryFromOne; ++entry)
        screen->After(kKeyTime).Key("Down");
    screen->After(kKeyTime).Key("F4");
    Wait();
}

void ProgramFixture::FillIn(WindowHandle dialog, int item, const std::string& text)
{
    ClickItem(dialog, item);
    // Selects the old text, so that typing replaces it.
    SendMessageA(GetDlgItem(dialog, item), EM_SETSEL, 0, -1);
    Type(text);
}

void ProgramFixture::SavePicture(const std::string& name)
{
    if (const char* const pictures = std::getenv("VERTISCAPE_PICTURES")) {
        // The inner parentheses make a string first; a character added straight to the pointer
        // would only move it.
        Now().After(20).SavePicture(pictures + ('/' + name) + ".png");
        Wait();
    }
}
