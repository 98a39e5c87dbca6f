/*
 * Takes the application up and down in two layers. Initialize and Shutdown hold the graphics
 * library and the services; RunSequence works between them, with StartUp, the message loop and
 * WindUp. When StartUp fails, WindUp is skipped, and Shutdown clears the half-made instance
 * through ExitInstance. After an ordinary run ExitInstance is therefore called twice, and it
 * leaves zero or null behind in the timer and clipboard for the second call.
 */
#include "App/Shell/MainApplication.h"

#include "App/Art/Text/FontList.h"
#include "App/Document/Clipboard/Clipboard.h"
#include "App/Framework/Application/DataFiles.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Controls/BitmapTable.h"
#include "App/Framework/Controls/GrowBoxControl.h"
#include "App/Framework/Controls/Slider.h"
#include "App/Framework/Drawing/GraphicsLibrary.h"
#include "App/Framework/Services/Cursors.h"
#include "App/Framework/Services/Keyboard.h"
#include "App/PlugIn/FileFormatRegistry.h"
#include "App/PlugIn/KVHost.h"
#include "App/PlugIn/Views/ViewTypeRegistry.h"
#include "App/Shell/Palettes/SplashWindow.h"
#include "App/Shell/ProgramServices.h"
#include "App/Shell/Start/HandOver.h"
#include "Platform/User/User.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

#include <utility>

constexpr uint32_t kFirstNewShell = 4; // the system's version

// A timer callback gets no object, hence the global application.
static void TickPalettes(WindowHandle, uint32_t, uintptr_t, uint32_t)
{
    application->ForAllWindows([](Window& window) {
        if (window.autoHide && window.IsVisible())
            window.OnTimer();
    });
}

MainApplication::MainApplication() = default;
MainApplication::~MainApplication() = default;

void MainApplication::Initialize()
{
    DecimalSeparator = ReadDecimalSeparator();
    SystemVersion system;
    newShell = GetVersionExA(&system) && system.majorVersion >= kFirstNewShell;
    StartGraphicsLibrary();
    services = std::make_unique<ProgramServices>();
}

void MainApplication::Shutdown()
{
    ExitInstance(); // what a start that failed has left
    services.reset();
    StopGraphicsLibrary();
}

bool MainApplication::RunSequence()
{
    if (!StartUp())
        return false;
    Run();
    WindUp();
    return true;
}

bool MainApplication::StartUp()
{
    PreferenceFilePath();
    preferences.Read();
    if (!InitInstance())
        return false;

    SplashStage(kStartStageServices);
    // Two names for one list: WindUp deletes it through fontList and only clears programFonts.
    programFonts = fontList = FontList::Build();
    viewTypeRegistry = new ViewTypeRegistry;
    fileFormatRegistry = new FileFormatRegistry;
    fileFormatRegistry->AddHostFormats();
    KVHostStartup();
    CloseSplash();

    RestorePalettes();
    // Without a window the system picks the timer's number itself, and ExitInstance needs that
    // number. A blink time of 530 ms gives a tick every 265 ms.
    paletteTimer = SetTimer(nullptr, 0, GetCaretBlinkTime() / 2, TickPalettes);
    SetCursorById(kCursorArrow);
    OpenStartupFiles();
    return true;
}

void MainApplication::WindUp()
{
    // Windows go first, while the registries and fonts still exist. Preferences are written after
    // that, so a change made while the windows close is still saved.
    ExitInstance();
    preferences.Write();
    delete std::exchange(fileFormatRegistry, nullptr);
    delete std::exchange(viewTypeRegistry, nullptr);
    KVHostShutdown();
    programFonts = nullptr;
    delete std::exchange(fontList, nullptr);
}

bool MainApplication::InitInstance()
{
    // The order counts: the first step that fails stops the rest, and the later lines need the
    // frame.
    if (!RenewBrushes() || !CreateFrame() || !menuBar.Load(kMainMenuBar))
        return false;
    SetForegroundWindow(frameWindow);
    ShowWindow(frameWindow, showCommand);
    UpdateWindow(frameWindow);
    ShowSplash(this, kSplashAtStart);
    SplashStage(kStartStageWindows);

    if (!RegisterSliderClass() || !RegisterGrowBoxClass() || !LoadBitmapTable(resourceModule, kDataBitmapTable))
        return false;
    clipboard = new Clipboard(frameWindow);
    clipboard->ImportSystem();
    SplashStage(kStartStageClipboard);
    return true;
}

void MainApplication::ExitInstance()
{
    KillTimer(nullptr, std::exchange(paletteTimer, 0));
    CloseSplash();
    delete std::exchange(clipboard, nullptr);
    DestroyFrame();
    // A class can't be unregistered while a window of it exists, so this follows DestroyFrame.
    for (const char* windowClass : {kFrameClassName, kSliderClass, kGrowBoxClass})
        UnregisterClassA(windowClass);
    brushSet.reset();
}

void MainApplication::OpenStartupFiles()
{
    if (startupFiles.paths.empty())
        NewUntitledDocument(true);
    else
        PostMessageA(frameWindow, MessageFor(startupFiles), AsParam(&startupFiles), std::ssize(startupFiles.paths));
}
