/*
 * Works the program as a user would, with scripted keys and clicks, and looks inside it mainly to
 * find where to click and to check what has happened. Most actions come down to Choose, which
 * finds a menu item's keys, and to InPalette, which opens a palette, acts in it and closes it
 * again. Dialogs run inside the command that opens them, so the methods that begin with Answer
 * only queue what to do and must be called before the command, in the order in which the dialogs
 * appear. Solids, paint and lights are changed through the selection in the current document.
 */
#include "Tests/App/Shell/Works/Workshop.h"

#include "App/Art/Paint/CCDict.h"
#include "App/Dialog/Items/Swatches.h"
#include "App/Dialog/Lighting/LightSphere.h"
#include "App/Dialog/Objects/ObjectsPalette.h"
#include "App/Framework/Dialogs/Dialog.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/PlugIn/FileFormatRegistry.h"
#include "App/PlugIn/Views/DocumentViewHandlers.h"
#include "App/Scene/Surfaces/Surface3D.h"
#include "App/Shell/Palettes/ToolPalette.h"
#include "Platform/Shell/Files/FileDialogItems.h"
#include "Resources/Dialogs/ArtworkItems.h"
#include "Resources/Dialogs/LightingItems.h"
#include "Resources/Dialogs/ObjectsItems.h"
#include "Resources/Dialogs/PaintItems.h"

#include <filesystem>

namespace {

constexpr uint32_t kKeyTime = 10; // milliseconds
constexpr int kApplyButton = 1;   // of every palette

std::string KeyOfItem(MenuHandle menu, int32_t position)
{
    // Takes the letter after the ampersand, or the first letter if there is none: "Save &As" gives
    // A, "Copy" gives C.
    char text[100] = "";
    GetMenuStringA(menu, position, text, sizeof text, MF_BYPOSITION);
    const char* const mark = std::strchr(text, '&');
    return {mark ? mark[1] : text[0]};
}

// The underlined letters that lead to the item; none when it is not in this menu.
std::string KeysTo(MenuHandle menu, int16_t command)
{
    // Searches depth first and puts the opening letter in front on the way back: a command under A
    // in a menu under F gives "FA". For an item without a submenu GetSubMenu answers null, whose
    // item count is -1, so the recursion ends there with an empty string.
    for (int32_t position = 0; position < GetMenuItemCount(menu); ++position) {
        if (GetMenuItemID(menu, position) == static_cast<uint32_t>(command))
            return KeyOfItem(menu, position);
        if (const std::string further = KeysTo(GetSubMenu(menu, position), command); !further.empty())
            return KeyOfItem(menu, position) + further;
    }
    return "";
}

int IndexInPopup(WindowHandle list, const std::string& entry)
{
    // Asks for one entry after another until the list reports an error past its end. The
    // comparison is exact, including upper and lower case.
    char text[300];
    for (int index = 0; SendMessageA(list, CB_GETLBTEXT, index, AsParam(text)) != CB_ERR; ++index)
        if (text == entry)
            return index;
    return CB_ERR;
}

const FileFormat& ExportFormatOf(const std::string& name)
{
    // The name must end in the extension of a format that can be exported, because the result of
    // the search is dereferenced at once.
    return *std::ranges::find_if(
        application->fileFormatRegistry->Formats(FileFormatRegistry::kExportable),
        [&](const FileFormat& format) { return name.ends_with('.' + format.PlainExtension()); });
}

std::string Number(float value)
{
    // Rounds to a whole number, so 2.6 becomes "3" and a distance of 0.4 is lost. Callers can set
    // whole points, degrees and percentages only.
    return std::to_string(std::lround(value));
}

Entries AxisFields(const Vector3& values, const char* unit) // of the palettes that move and rotate
{
    // 3, 5 and 7 are the items for x, y and z. A move by {-42, 205, 0} fills in "-42 pt", "205 pt"
    // and "0 pt"; a rotation passes no unit.
    return {{3, Number(values.x) + unit}, {5, Number(values.y) + unit}, {7, Number(values.z) + unit}};
}

} // namespace

void Workshop::Arrive(const std::string& commandTail)
{
    Start(commandTail);
    KeepScriptRunning();
    Wait();
}

// --- Menus, tools and palettes

// An open menu has a loop of its own, so all keys are given before the wait.
void Workshop::Choose(int16_t command)
{
    ASSERT_TRUE(CanChoose(command)) << MenuText(command) << " is gray";
    const std::string keys = KeysTo(app->menuBar.Handle(), command);
    ASSERT_FALSE(keys.empty()) << "no menu has command " << command;
    // For "FA" this gives Alt+F at once and a plain a 10 milliseconds later. The letters are made
    // small because they are typed without Alt.
    screen->At(screen->Milliseconds()).Key("Alt+" + keys.substr(0, 1));
    for (const char key : keys.substr(1))
        screen->After(kKeyTime).Type({static_cast<char>(std::tolower(key))});
    Wait(100);
    // After the command that ends the program there is no frame left to look at.
    if (!HasQuit())
        ExpectFrameUpToDate(command);
}

void Workshop::ExpectFrameUpToDate(int16_t after)
{
    // Copies one row of pixels through the middle of the menu bar. It has to be a copy, since the
    // redraw below changes the picture it comes from.
    const auto menuBar = [this] {
        const uint32_t* const row = screen->Picture().Row(GetSystemMetrics(SM_CYMENU) / 2);
        return std::vector(row, row + screen->Size().width);
    };
    const std::vector<uint32_t> shown = menuBar();
    // A forced redraw must change nothing; if it does, the bar was showing an outdated state
    // before.
    DrawMenuBar(app->frameWindow);
    EXPECT_TRUE(menuBar() == shown) << "the menu bar is stale after " << MenuText(after);
    EXPECT_EQ(CurrentTool, ChosenTool()) << "Alt has left its tool behind after " << MenuText(after);
}

void Workshop::ChooseViewType(int name)
{
    // The menu lists the view types in the order of the handlers, so the index found here is also
    // the distance from the first command.
    int index = 0;
    while (index < Doc().viewHandlers->Count() && !Doc().viewHandlers->IsNamed(index, name))
        ++index;
    Choose(static_cast<int16_t>(kMenuFirstViewType + index));
}

void Workshop::Use(int32_t tool)
{
    constexpr int32_t kColumns = 2, kCellSize = 29;
    // Both lists follow the cells of the tool palettes, row by row in two columns, and must be
    // changed together with them. kCylinderTool has index 7, thus column 1 and row 3, and is
    // clicked at 29 + 14 = 43 and 87 + 14 = 101.
    const std::vector<int32_t> ofDocuments = {kSelectionTool, kDirectSelectionTool, kDepthMoveTool, kArtworkTool,
                                              kBoxTool,       kSphereTool,          kConeTool,      kCylinderTool,
                                              kScaleTool,     kTrackballTool};
    const std::vector<int32_t> ofObjects = {kSelectionTool,    kDirectSelectionTool, kPenTool,     kAddPointTool,
                                            kConvertPointTool, kScissorsTool,        kEllipseTool, kRectangleTool,
                                            kScaleTool,        kRotate2DTool,        kTextTool};
    const bool isInObject = AsObjectWindow(app->currentWindow);
    const std::vector<int32_t>& cells = isInObject ? ofObjects : ofDocuments;
    // A tool that the current window does not offer gives a cell past the last one; the assertion
    // below then reports that the tool has not changed.
    const auto cell = static_cast<int32_t>(std::ranges::find(cells, tool) - cells.begin());
    Click(PointIn((isInObject ? app->objectToolPalette : app->documentToolPalette)->handle,
                  {cell % kColumns * kCellSize + kCellSize / 2, cell / kColumns * kCellSize + kCellSize / 2}));
    ASSERT_EQ(CurrentTool, tool);
}

void Workshop::InPalette(int16_t menuItem, int index, const std::function<void(WindowHandle)>& act)
{
    // The same menu item shows and hides the palette, so it must be hidden on entry. Were it open
    // already, this would close it and the assertion would fail.
    Choose(menuItem);
    const Window* const palette = app->FindPalette(index);
    ASSERT_TRUE(palette && palette->IsVisible()) << MenuText(menuItem);
    act(palette->handle);
    Choose(menuItem);
}

void Workshop::FillIn(WindowHandle dialog, const Entries& entries)
{
    for (const auto& [field, text] : entries)
        FillIn(dialog, field, text);
}

void Workshop::FillIn(WindowHandle dialog, int field, const std::string& text)
{
    ClickItem(dialog, field);
    // Home and Shift+End select the old text, so that typing replaces it instead of adding to it.
    Press("Home");
    Press("Shift+End");
    Type(text);
}

void Workshop::PickNamed(WindowHandle dialog, int popup, const std::string& entry)
{
    const WindowHandle list = GetDlgItem(dialog, popup);
    const int index = IndexInPopup(list, entry);
    ASSERT_GE(index, 0) << entry << " is not offered";
    // The click opens the list, Home goes to its first entry and Down is pressed once for each
    // index. As in Choose, all keys are scheduled before the wait.
    screen->At(screen->Milliseconds()).Click(MiddleOf(list)).After(kKeyTime).Key("Home");
    for (int step = 0; step < index; ++step)
        screen->After(kKeyTime).Key("Down");
    screen->After(kKeyTime).Key("Enter");
    // Waits longer than a double click may take, so that the next click is not counted as its
    // second half.
    Wait(GetDoubleClickTime() + 100);
}

// --- In the window of an object

void Workshop::Draw(int32_t shapeTool, const Point2D& from, const Point2D& to)
{
    Use(shapeTool);
    DragOnPage(from, to);
}

void Workshop::DrawPolygon(const std::vector<Point2D>& corners)
{
    Use(kPenTool);
    for (const Point2D& corner : corners)
        ClickAt(corner);
    // A second click on the first corner closes the path. There must be at least one corner, as
    // front() needs it.
    ClickAt(corners.front());
}

void Workshop::TypeText(const Point2D& at, const std::string& text, const char* family, const char* style, int size)
{
    Use(kTextTool);
    ClickAt(at);
    // The type is set between the click and the typing, so that it applies to the new text. The
    // family comes before the style because PickNamed looks for the style in the list as it is
    // offered at that moment.
    InPalette(kMenuTextPalette, kTextPalette, [&](WindowHandle palette) {
        PickNamed(palette, kFontFamily, family);
        PickNamed(palette, kFontStyle, style);
        FillIn(palette, kFontSize, std::to_string(size));
        Press("Enter");
    });
    Type(text);
    // Leaves the text tool, so that later keys do not go into the text.
    Use(kSelectionTool);
}

void Workshop::ApplyAndClose()
{
    // Needs the window of an object in front. Applying comes first, as the window with the drawing
    // is closed right after.
    ClickItem(Front().GetViewBar()->handle, kObjectBarApply);
    Choose(kMenuClose);
}

// --- In the document

std::vector<Surface3D*> SurfacesOf(Object3D& object)
{
    std::vector<Surface3D*> surfaces;
    object.Visit([&](Object3D& part) {
        // The position of the walk is kept in the part itself, so it must be reset first, and a
        // second walk over the same part would disturb this one. The pointers collected still
        // belong to the object.
        part.ResetSurfaceIterator();
        while (Surface3D* const surface = part.NextSurface())
            surfaces.push_back(surface);
        return kVisitParts;
    });
    return surfaces;
}

// Null near its edges, where nobody would click.
const Surface3D* Workshop::SurfaceAt(const IntPoint& point)
{
    constexpr int32_t kClearance = 3; // pixels
    const BaseObject* found = nullptr;
    // Tests the point and four others 3 pixels away from it in a cross. If one of them hits
    // nothing or something else, the point is too near an edge.
    for (const IntPoint& off : {IntPoint{0, 0}, {-kClearance, 0}, {kClearance, 0}, {0, -kClearance}, {0, kClearance}}) {
        BaseObject* hit = nullptr;
        Vector3 where;
        Doc().viewHandlers->HitTest({point.x + off.x, point.y + off.y}, hit, where);
        if (!hit || (found && hit != found))
            return nullptr;
        found = hit;
    }
    // The cast is unchecked, so it counts on HitTest finding surfaces and no other kind of object.
    return static_cast<const Surface3D*>(found);
}

void Workshop::SelectSurfaces(const std::function<bool(const Surface3D&)>& isWanted)
{
    constexpr int32_t kStep = 9; // pixels
    // Starts from an empty selection, since Shift below adds to what is selected. The check is
    // needed because Choose fails on a gray command.
    if (Doc().HasSelection())
        Choose(kMenuDeselectAll);
    Use(kDirectSelectionTool);
    const IntRect area = Doc().scene->GetScreenRect(*Doc().cameraMapping, false);
    Hold("Shift");
    // Scans the scene in steps of 9 pixels. A surface that is hidden, or too small to hold a grid
    // point with 3 pixels around it, is not found.
    for (int32_t y = area.top; y < area.bottom; y += kStep) {
        for (int32_t x = area.left; x < area.right; x += kStep) {
            if (const Surface3D* const surface = SurfaceAt({x, y});
                surface && isWanted(*surface) && !surface->IsSelected()) {
                // The grid is in the view's coordinates, which HitTest takes, while a click needs
                // a place on the screen. Surfaces selected already are left out, so each is
                // clicked once.
                Click(ToPixelPoint(Doc().ViewToScreen({x, y})));
                EXPECT_TRUE(surface->IsSelected()) << "a click has missed " << surface->GetName();
            }
        }
    }
    LetGo("Shift");
    Use(kSelectionTool);
}

void Workshop::PickColor(WindowHandle palette, int swatch, const std::string& name)
{
    // The fifth of the kinds of paint, the one with the list of named colours.
    constexpr int kCustomKind = kPaintFirstKind + 4;
    const auto& colors = Doc().GetColorDictionary()->entries;
    const auto color = std::ranges::find_if(colors, [&](const ColorValue* entry) { return entry->GetName() == name; });
    ASSERT_NE(color, colors.end()) << name;
    ClickItem(palette, swatch);
    ClickItem(palette, kCustomKind);
    ClickItem(palette, kPaintCustomList);
    Press("Home");
    // The list must show the colours in the order of the dictionary: the fourth entry takes three
    // presses after Home.
    for (auto row = colors.begin(); row != color; ++row)
        Press("Down");
}

void Workshop::Paint(const Look& look)
{
    InPalette(kMenuColorPalette, kColorPalette, [&](WindowHandle palette) {
        PickColor(palette, kPaintFill, look.fill);
        PickColor(palette, kPaintShade, look.shade);
        ClickItem(palette, kPaintShading);
        // A gloss of 0 stands for diffuse shading; the fields for matte and gloss are then left
        // alone below.
        ClickItem(palette, look.gloss ? kPaintPhong : kPaintDiffuse);
        // As elsewhere in this palette, the item after the named one is the field to type in; the
        // steps have a field of their own.
        FillIn(palette, {{kPaintAmbient + 1, Number(look.ambient)}, {kPaintSteps, Number(look.blendSteps)}});
        if (look.gloss)
            FillIn(palette, {{kPaintMatte + 1, Number(look.matte)}, {kPaintGloss + 1, Number(look.gloss)}});
        ClickItem(palette, kPaintApply);
    });
}

void Workshop::Fill(const std::string& color)
{
    InPalette(kMenuColorPalette, kColorPalette, [&](WindowHandle palette) {
        // Unlike Paint, this sets no shade or shading, so it also suits flat artwork.
        PickColor(palette, kPaintFill, color);
        ClickItem(palette, kPaintApply);
    });
}

void Workshop::DragLamp(WindowHandle palette, const Point2D& from, const Point2D& to)
{
    const WindowHandle well = GetDlgItem(palette, kLightsSphere);
    // Uses the program's own mapping for a sphere as wide as the well inside its border. The
    // border is added again afterwards, because the sphere counts from its own corner.
    const LightSphere sphere(ClientRectOf(well).Width() - 2 * kWellBorder);
    const auto marker = [&](const Point2D& place) {
        const IntPoint pixel = sphere.MapToPreview({place.x, place.y, 0});
        return PointIn(well, {pixel.x + kWellBorder, pixel.y + kWellBorder});
    };
    Drag(marker(from), marker(to));
}

// The first lamp is the light that a new document has.
void Workshop::SetLights(const std::vector<Lamp>& lamps)
{
    // Serves only to convert directions, so its size does not matter. With the document's light
    // matrix it tells where the palette shows a lamp now.
    LightSphere sphere(1);
    sphere.paletteMatrix = Doc().lightMatrix;
    InPalette(kMenuLightPalette, kLightPalette, [&](WindowHandle palette) {
        for (const Lamp& lamp : lamps) {
            // The address tells the first lamp from the others, so the loop must go by reference
            // and not by copy.
            const bool isFirst = &lamp == &lamps.front();
            if (!isFirst)
                ClickItem(palette, kLightsNew);
            // The drag has to begin on the marker: at the place of the document's own first light,
            // or where a newly made Light() stands.
            const Vector3 from = sphere.LightToView(isFirst ? *(*Doc().scene->lights)[0] : Light());
            DragLamp(palette, {from.x, from.y}, lamp.place);
            // Goes to the lamp just dragged, so it must come before the next one is added.
            FillIn(palette, kLightsIntensity, Number(lamp.intensity));
        }
        ClickItem(palette, kLightsApply);
    });
}

void Workshop::MoveBy(const Vector3& distance)
{
    InPalette(kMenuMovePalette, kMovePalette, [&](WindowHandle palette) {
        FillIn(palette, AxisFields(distance, " pt"));
        ClickItem(palette, kApplyButton);
    });
}

void Workshop::RotateBy(const Vector3& degrees)
{
    InPalette(kMenuRotatePalette, kRotatePalette, [&](WindowHandle palette) {
        FillIn(palette, AxisFields(degrees, ""));
        ClickItem(palette, kApplyButton);
    });
}

void Workshop::InObjectsPalette(int row, const std::function<void(PixelPoint name)>& act)
{
    constexpr int32_t kBehindEveryName = 160, kIntoName = 6; // pixels
    InPalette(kMenuObjectsPalette, kObjectsPalette, [&](WindowHandle palette) {
        const int32_t height = static_cast<ObjectsPalette*>(app->FindPalette(kObjectsPalette))->RowHeight();
        // The middle of the row, far enough to the right to show bare background. For row 2 and a
        // height of 16 this is 2 * 16 + 8 = 40 pixels below the top of the rows.
        const PixelPoint behind = PointIn(GetDlgItem(palette, kObjectsList),
                                          {kBehindEveryName, ObjectsPalette::kRowsTop + row * height + height / 2});
        PixelPoint end = behind;
        // Walks left until the colour changes, which is where the name ends, and then steps 6
        // pixels into it. A name must therefore end before the 160 pixels, or the starting point
        // would lie on its letters.
        while (end.x > 0 && screen->PixelAt(end) == screen->PixelAt(behind))
            --end.x;
        act({end.x - kIntoName, end.y});
    });
}

void Workshop::LookFrom(int lens, int around, int above)
{
    constexpr int kLensField = 4, kAroundField = 8, kAboveField = 12;
    InPalette(kMenuViewRotatePalette, kViewRotatePalette, [&](WindowHandle palette) {
        FillIn(palette, {{kLensField, Number(lens)}, {kAroundField, Number(around)}, {kAboveField, Number(above)}});
        ClickItem(palette, kApplyButton);
    });
}

// --- Files

std::string SamplePath(const std::string& name)
{
    return SOURCE_FOLDER "/Samples/" + name;
}

void Workshop::AnswerFileDialog(const std::string& name, int typeFromOne)
{
    // Captures by value, because the dialog opens only after this method has returned. A type of 0
    // leaves the dialog's own choice of format.
    InNextDialog([=, this](WindowHandle dialog) {
        FillIn(dialog, kFileName, folder.Real(name));
        if (typeFromOne)
            PickEntry(dialog, kFileTypeCombo, typeFromOne);
        SavePicture("file-" + TextOf(dialog));
        ClickItem(dialog, IDOK);
    });
}

void Workshop::Open(const std::string& name)
{
    AnswerFileDialog(name);
    Choose(kMenuOpen);
}

void Workshop::OpenSample(const std::string& name)
{
    // Works on a copy in the test's folder, so that saving cannot change the stored sample.
    // Overwriting lets one test open the same sample again.
    std::filesystem::copy_file(SamplePath(name), folder.Real(name), std::filesystem::copy_options::overwrite_existing);
    Open(name);
}

void Workshop::SaveAs(const std::string& name, int typeFromOne)
{
    AnswerFileDialog(name, typeFromOne);
    Choose(kMenuSaveAs);
}

void Workshop::Import(const std::string& name)
{
    AnswerFileDialog(name);
    Choose(kMenuImport);
}

// The objects go back to where they were.
void Workshop::AnswerSequenceDialog(const std::string& name, int frames)
{
    constexpr int kFirstFrame = 4, kFrameCount = 6, kBaseName = 8, kFormat = 9, kMoveBack = 10;
    // Two dialogs follow each other here, first the one for the sequence and then the one for the
    // file, so they are queued in this order.
    InNextDialog([=, this](WindowHandle dialog) {
        FillIn(dialog,
               {{kBaseName, name.substr(0, name.find('.'))}, {kFirstFrame, "1"}, {kFrameCount, Number(frames)}});
        PickNamed(dialog, kFormat, ExportFormatOf(name).PlainName());
        ClickItem(dialog, kMoveBack);
        SavePicture("sequence");
        ClickItem(dialog, kOkButton);
    });
    AnswerFileDialog(name);
}

void Workshop::AnswerPictureWidth(int32_t pixels)
{
    InNextDialog([=, this](WindowHandle dialog) {
        FillIn(dialog, kPictureWidthField, std::to_string(pixels));
        SavePicture("picture-size");
        ClickItem(dialog, kOkButton);
    });
}

void Workshop::AnswerWithOk()
{
    InNextDialog([this](WindowHandle dialog) {
        SavePicture("dialog-" + TextOf(dialog));
        Press("Enter");
    });
}

void Workshop::ExportArtwork(const std::string& name)
{
    // The export asks for the file first and for its options after that; ExportPicture follows the
    // same order with a width.
    AnswerFileDialog(name);
    AnswerWithOk();
    Choose(kMenuExport);
}

void Workshop::ExportPicture(const std::string& name, int32_t width)
{
    AnswerFileDialog(name);
    AnswerPictureWidth(width);
    Choose(kMenuExport);
}

// The dialog knows none of this machine's printers; from there on the job goes its real way.
void Workshop::PrintToFile(const std::string& name)
{
    InNextDialog([this](WindowHandle dialog) {
        SavePicture("print");
        // Must happen before OK, since the job starts with that click.
        SetShellScript(nullptr);
        ClickItem(dialog, IDOK);
    });
    AnswerFileDialog(name);
    Choose(kMenuPrint);
    // Only after Choose has returned is the job through; later dialogs need the script again.
    SetShellScript(&shell);
}

void Workshop::KeepAsSample(const std::string& name)
{
    SaveAs(name);
    // Without the variable the file stays in the test's folder only. The parentheses make a string
    // out of slash and name first; otherwise the slash would be added to a pointer as a number.
    if (const char* const samples = std::getenv("VERTISCAPE_SAMPLES"))
        std::filesystem::copy_file(folder.Real(name), samples + ('/' + name),
                                   std::filesystem::copy_options::overwrite_existing);
}

void Workshop::KeepPicture(const std::string& name, const ReadPicture& picture)
{
    if (const char* const pictures = std::getenv("VERTISCAPE_PICTURES"))
        picture.WritePng(pictures + ('/' + name) + ".png");
}

ReadPicture Workshop::Shown()
{
    // The width must belong to the same view as the pixels, as the height is worked out from both.
    const int32_t width = WindowRectOf(AsViewWindow(app->currentWindow)->viewHandle).Width();
    Press("Tab"); // the palettes are out of the way
    std::vector<uint32_t> pixels = ViewPixels();
    // Tab is pressed a second time to bring the palettes back, because the methods that use them
    // expect them where they were.
    Press("Tab");
    return {width, std::move(pixels)};
}
