/*
 * Sets up an application with a frame and an MDI client on the scripted desktop, and moves it
 * along by handling messages until a span of scripted time is over. The desktop is a base class of
 * the fixture, so it stands before the application is built and outlasts it. Alerts hold up their
 * caller, so their answers are queued beforehand and given by a timer.
 */
#include "Tests/App/Framework/FrameworkFixture.h"

#include "App/Framework/Drawing/GraphicsLibrary.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/Framework/Windows/PaletteFrame.h"
#include "Resources/ResourceIds.h"

constexpr char kFrameClass[] = "PlainFrame";

// Messages sent while the frame is being created come here before the constructor has set
// mdiClient.
static LRESULT FrameProc(WindowHandle frame, uint32_t message, WPARAM wParam, LPARAM lParam)
{
    return FrameDefProc(frame, application->mdiClient, message, wParam, lParam);
}

PlainApplication::PlainApplication()
{
    resourceModule = LoadLibraryA("ZVRes.dll");
    StartGraphicsLibrary();
    brushSet = std::make_unique<BrushSet>();
    brushSet->Create(newShell);

    const WindowClass frameClass{.name = kFrameClass, .procedure = FrameProc};
    RegisterClassA(&frameClass);
    frameWindow = CreateWindowExA(0, kFrameClass, "", WS_OVERLAPPEDWINDOW | WS_CLIPCHILDREN, 0, 0, CW_USEDEFAULT,
                                  CW_USEDEFAULT, nullptr, nullptr, nullptr);
    menuBar.Load(kMainMenuBar);
    CLIENTCREATESTRUCT noMenu;
    const PixelRect client = ClientRectOf(frameWindow);
    mdiClient = CreateWindowExA(0, "MDICLIENT", "", WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN | MDIS_ALLCHILDSTYLES, 0, 0,
                                client.right, client.bottom, frameWindow, 1, &noMenu);
    ShowWindow(frameWindow, SW_SHOWNORMAL);
}

PlainApplication::~PlainApplication()
{
    // Documents go before their frame, and the frame before its class, which can't be unregistered
    // while a window uses it.
    DeleteAllWindows();
    DestroyWindow(frameWindow);
    UnregisterClassA(kFrameClass);
    StopGraphicsLibrary();
    FreeLibrary(resourceModule);
}

bool PlainApplication::ShowHelp(int32_t value, HelpCommand)
{
    helpTopics.push_back(value);
    return true;
}

// The clock is looked at only when no message waits, so whatever is due is handled even if that
// takes longer than asked.
void FrameworkFixture::Run(uint32_t milliseconds)
{
    const uint32_t end = screen->Milliseconds() + milliseconds;
    for (WindowMessage message;;) {
        if (PeekMessageA(&message, nullptr, 0, 0, PM_REMOVE)) {
            // A palette's dialog gets the first look. What it takes must not be dispatched a
            // second time.
            if (!IsPaletteDialogMessage(message)) {
                TranslateMessage(&message);
                DispatchMessageA(&message);
            }
        } else if (screen->Milliseconds() >= end) {
            break;
        }
    }
    screen->At(screen->Milliseconds());
}

PlainView& FrameworkFixture::NewView()
{
    // The cast holds because NewDocument of this application makes nothing but PlainViews.
    auto& view = static_cast<PlainView&>(*app.NewUntitledDocument(false));
    Run();
    return view;
}

void FrameworkFixture::AnswerAlerts(std::initializer_list<int> buttons)
{
    // The timer's procedure has to be a plain function and can't capture anything, so it finds the
    // fixture through this pointer.
    static FrameworkFixture* answering = nullptr;
    answering = this;
    alertAnswers = buttons;
    SetTimer(nullptr, 0, 10, [](WindowHandle, uint32_t, uintptr_t timer, uint32_t) {
        std::deque<int>& answers = answering->alertAnswers;
        if (answers.empty()) {
            KillTimer(nullptr, timer);
        } else if (currentAlertWindow) {
            answering->alerts.push_back(StaticTextsOf(currentAlertWindow));
            // Posted, so that the timer's procedure has returned before the button ends the alert.
            // The text is noted first, while the window surely exists.
            PostMessageA(GetDlgItem(currentAlertWindow, answers.front()), BM_CLICK, 0, 0);
            answers.pop_front();
        }
    });
}

std::string StaticTextsOf(WindowHandle dialog)
{
    std::string texts;
    // Icons are static items too and are left out, since they say nothing to the user.
    for (WindowHandle item = GetTopWindow(dialog); item; item = GetWindow(item, GW_HWNDNEXT))
        if (IsOfClass(item, "static") && (StyleOf(item) & SS_TYPEMASK) != SS_ICON)
            texts += (texts.empty() ? "" : "\n") + TextOf(item);
    return texts;
}
