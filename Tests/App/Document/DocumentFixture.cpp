#include "Tests/App/Document/DocumentFixture.h"

#include "App/Commands/Notices.h"
#include "App/Commands/Solids/CreatePrimitiveCommand.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/PlugIn/Views/DocumentViewHandlers.h"

#include <climits>
#include <csignal>
#include <filesystem>
#include <set>

void DocumentFixture::SetUp()
{
    Start();
    ASSERT_TRUE(app->CurrentDocument());
    Doc().ApplyCameraSettings(DocumentWindow::kParallelLens, {0, 0}, 0);
    ChooseViewType(kViewNameWireframe);
}

std::string DocumentFixture::Selected()
{
    std::string text;
    for (int index = 0; index < ObjectCount(); ++index)
        if (Object(index).IsSelected())
            text += std::to_string(index) + (Object(index).IsFullySelected() ? "" : "+");
    return text;
}

template<class Creation>
static void Add(DocumentFixture& program, GeneratorKind kind, const Vector3& centre, const Vector3& size)
{
    DocumentWindow& document = program.Doc();
    document.DoCommand(
        new Creation(&document, *document.scene, std::make_unique<ParamExtension>(kind, 0, centre, size)));
    document.DoCommand(document.NewDeselectCommand());
    program.Wait();
}

void DocumentFixture::AddBox(const Vector3& centre, const Vector3& size)
{
    Add<CreateBoxCommand>(*this, kGeneratorBox, centre, size);
}

void DocumentFixture::AddSphere(const Vector3& centre, float diameter)
{
    Add<CreateSphereCommand>(*this, kGeneratorSphere, centre, {diameter, diameter, diameter});
}

PixelPoint DocumentFixture::OnScreen(const Vector3& point)
{
    Vector3 onPage;
    Doc().GetCamera().WorldToScreen(point, onPage);
    return ToPixelPoint(Doc().ViewToScreen(Doc().cameraMapping->PageToDevice({onPage.x, onPage.y})));
}

void DocumentFixture::HoldAndDrag(PixelPoint from, PixelPoint to)
{
    const PixelPoint halfWay = {(from.x + to.x) / 2, (from.y + to.y) / 2};
    screen->Move(from).After(10).Press().After(400).Move(halfWay).After(50).Move(to).After(50).Release();
    Wait(600 + GetDoubleClickTime());
}

void DocumentFixture::DragThrough(const std::vector<PixelPoint>& path, int32_t key, const std::function<void()>& atEnd)
{
    screen->Move(path[0]).After(10).Press().After(400);
    if (key)
        screen->KeyDown(key);
    for (const PixelPoint& point : path)
        screen->After(50).Move(point);
    if (atEnd)
        screen->After(50).Call(atEnd);
    screen->After(50).Release();
    if (key)
        screen->After(20).KeyUp(key);
    Wait(1000 + GetDoubleClickTime());
}

void DocumentFixture::ChooseViewType(int name)
{
    for (int index = 0; index < Doc().viewHandlers->Count(); ++index)
        if (Doc().viewHandlers->IsNamed(index, name))
            return Choose(static_cast<int16_t>(kMenuFirstViewType + index));
    ADD_FAILURE() << "there is no view type " << name;
}

PixelRect DocumentFixture::ViewOnScreen()
{
    const PixelSize size = screen->Size();
    return Intersection(WindowRectOf(AsViewWindow(app->currentWindow)->viewHandle), {0, 0, size.width, size.height});
}

std::vector<uint32_t> DocumentFixture::ViewPixels()
{
    const PixelRect view = ViewOnScreen();
    std::vector<uint32_t> pixels;
    for (int32_t y = view.top; y < view.bottom; ++y)
        pixels.insert(pixels.end(), screen->Picture().Row(y) + view.left, screen->Picture().Row(y) + view.right);
    for (uint32_t& pixel : pixels)
        pixel &= 0xFFFFFF; // the fourth byte is not shown
    return pixels;
}

// What lies over the view does not count: the caret of a palette blinks.
int DocumentFixture::PixelsUnlike(const std::vector<uint32_t>& earlier)
{
    const std::vector<uint32_t> now = ViewPixels();
    if (now.size() != earlier.size())
        return INT_MAX;
    const PixelRect view = ViewOnScreen();
    const WindowHandle viewHandle = AsViewWindow(app->currentWindow)->viewHandle;
    int count = 0;
    for (int32_t i = 0; i < static_cast<int32_t>(now.size()); ++i)
        count += now[i] != earlier[i] &&
                 WindowFromPoint({view.left + i % view.Width(), view.top + i / view.Width()}) == viewHandle;
    return count;
}

int DocumentFixture::StalePixels()
{
    Wait(); // for what is still to be drawn
    const std::vector<uint32_t> shown = ViewPixels();
    Doc().DoCommand(new ViewChangeNotice);
    Doc().FlushView();
    Wait();
    return PixelsUnlike(shown);
}

void DocumentFixture::SaveAs(const std::string& name, uint32_t formatFromOne)
{
    AnswerFileDialog(name, formatFromOne);
    Choose(kMenuSaveAs);
}

void DocumentFixture::Open(const std::string& name)
{
    app->OpenDocument(FileSpec(folder.Program(name).c_str()), 0);
    Wait();
}

std::string DocumentFixture::Files()
{
    std::set<std::string> names;
    for (const auto& entry : std::filesystem::directory_iterator(folder.Real("")))
        if (entry.is_regular_file())
            names.insert(entry.path().filename());
    std::string text;
    for (const std::string& name : names)
        text += (text.empty() ? "" : " ") + name;
    return text;
}

bool DocumentFixture::WasTold(int group, int index)
{
    const bool isOne = Alerts().size() == std::exchange(alertsSeen, Alerts().size()) + 1;
    return isOne && Alerts().back().find(LoadUIString(group, index)) != std::string::npos;
}

FullDisk::FullDisk(std::size_t room)
{
    std::signal(SIGXFSZ, SIG_IGN);
    getrlimit(RLIMIT_FSIZE, &before);
    const rlimit small = {room, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
}

std::string Describe(const BBox3D& box)
{
    const auto corner = [](const Vector3& p) {
        return std::to_string(std::lround(p.x)) + ' ' + std::to_string(std::lround(p.y)) + ' ' +
               std::to_string(std::lround(p.z));
    };
    return corner(box.min) + " to " + corner(box.max);
}
