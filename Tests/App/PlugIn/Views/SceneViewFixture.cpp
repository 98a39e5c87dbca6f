/*
 * Lets view tests change a document through commands, script the mouse and read the resulting
 * pixels. Points given from the scene's origin become content coordinates in InView and screen
 * positions in OnScreen, which both the mouse and CountInk use. Changes are followed by Wait, so
 * that pictures taken afterwards show them.
 */
#include "Tests/App/PlugIn/Views/SceneViewFixture.h"

#include "App/Commands/Notices.h"
#include "App/Framework/Services/WindowQueries.h"

constexpr uint32_t kStepTime = 20; // milliseconds
constexpr uint32_t kRgb = 0xFFFFFF;

void SceneViewFixture::SetUp()
{
    DocumentFixture::SetUp();
    document = &Doc();
}

void SceneViewFixture::LookFrom(ViewAngles angles, float lens)
{
    document->ApplyPreset(lens, angles, 0);
    Wait();
}

GObject& SceneViewFixture::Add(GObject* object)
{
    document->scene->AddChild(object);
    document->DoCommand(new DocumentMarkCommand);
    Wait();
    return *object;
}

void SceneViewFixture::Select(std::initializer_list<Object3D*> objects)
{
    // Everything is deselected first, so that toggling selects. An object listed twice would end
    // up deselected.
    document->scene->Select(0, 0);
    for (Object3D* object : objects)
        object->ToggleSelection();
    document->DoCommand(new SelectCommand);
    Wait();
}

IntPoint SceneViewFixture::InView(IntPoint point) const
{
    // The scene grows upwards and the window downwards, hence the minus below: with the origin at
    // {300, 200}, the point {10, 20} becomes {310, 180}.
    Vector3 origin;
    document->GetCamera().WorldToScreen({}, origin);
    const IntPoint middle = document->viewMapping->PageToDevice(Point2DFromPoint3D(origin));
    return {middle.x + point.x, middle.y - point.y};
}

PixelPoint SceneViewFixture::OnScreen(IntPoint point) const
{
    const IntPoint inView = InView(point);
    return PointIn(document->viewHandle, {inView.x - document->scrollX, inView.y - document->scrollY});
}

IntPoint SceneViewFixture::PressAt(IntPoint point)
{
    screen->At(screen->Milliseconds()).Move(OnScreen(point)).Press();
    // Takes the mouse messages off the queue up to and including the press, so that no window
    // procedure gets them.
    for (WindowMessage message; message.message != WM_LBUTTONDOWN;)
        PeekMessageA(&message, nullptr, WM_MOUSEMOVE, WM_LBUTTONDOWN, PM_REMOVE);
    screen->At(screen->Milliseconds());
    return InView(point);
}

IntPoint SceneViewFixture::BeginDrag(const std::vector<IntPoint>& path)
{
    const IntPoint click = PressAt(path.front());
    // Three points give a press, two moves and the release, 20 ms apart; a single point gives just
    // press and release. The path must not be empty.
    for (std::size_t i = 1; i < path.size(); ++i)
        screen->After(kStepTime).Move(OnScreen(path[i]));
    screen->After(kStepTime).Release();
    return click;
}

SceneViewFixture::Pixels PixelsOf(ScriptedScreen& screen, WindowHandle window)
{
    const PixelRect rect = WindowRectOf(window);
    screen.Invalidate(); // with what was drawn since the program has last looked for input
    const ScreenPicture& picture = screen.Picture();
    SceneViewFixture::Pixels pixels;
    for (int32_t y = rect.top; y < std::min(rect.bottom, picture.size.height); ++y)
        pixels.insert(pixels.end(), picture.Row(y) + rect.left,
                      picture.Row(y) + std::min(rect.right, picture.size.width));
    return pixels;
}

int CountDifferences(const SceneViewFixture::Pixels& a, const SceneViewFixture::Pixels& b)
{
    // If b is shorter than a, at() throws; if it is longer, its rest is ignored.
    int count = 0;
    for (std::size_t i = 0; i < a.size(); ++i)
        count += a[i] != b.at(i);
    return count;
}

SceneViewFixture::Pixels SceneViewFixture::Shown()
{
    return PixelsOf(*screen, document->viewHandle);
}

int SceneViewFixture::CountInk(IntPoint middle, int reach)
{
    const PixelPoint at = OnScreen(middle);
    screen->Invalidate();
    int count = 0;
    for (int32_t y = at.y - reach; y <= at.y + reach; ++y)
        for (int32_t x = at.x - reach; x <= at.x + reach; ++x)
            count += (screen->PixelAt({x, y}) & kRgb) != kRgb;
    return count;
}

int SceneViewFixture::CountStalePixels()
{
    Wait();
    const Pixels before = Shown();
    // This goes to the view handlers alone, so the document itself receives no command.
    DocumentMarkCommand everything;
    document->viewHandlers->Notify(everything);
    Wait();
    return CountDifferences(before, Shown());
}
