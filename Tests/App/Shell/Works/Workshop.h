#pragma once

#include "App/Framework/Application/Preferences.h"
#include "Tests/App/Shell/Works/ReadPicture.h"
#include "Tests/App/Views/Artwork/ObjectWindowFixture.h"

constexpr int kOkButton = 1, kPictureWidthField = 6;
constexpr double kAlike = 0.03; // the most Mismatch of two pictures of one thing

// How a surface is painted. The colours are those that every new document has, by their names.
struct Look {
    std::string fill;
    std::string shade = "Ink Black";
    int ambient = 20; // per cent
    int gloss = 0;    // matte without
    int matte = 60;   // per cent, of a glossy look
    int blendSteps = 25;
};

struct Lamp {
    Point2D place; // on the sphere of the Lights palette, from -1 to 1; y is up
    int intensity; // per cent
};

// A palette's fields, with what is typed into them.
using Entries = std::vector<std::pair<int, std::string>>;

// The program as it is at the first start, and a person in front of it who has only the mouse and the keys: menus are
// opened, tools are clicked, and a palette is put away after use. The model is read, to aim and to check, never
// changed.
class Workshop : public ObjectWindowFixture {
public:
    void SetUp() override { Arrive(); }
    void Arrive(const std::string& commandTail = "");

    // --- Menus, tools and palettes
    void Choose(int16_t command);
    void ChooseViewType(int name);
    void Use(int32_t tool); // one that its cell shows at first
    void InPalette(int16_t menuItem, int index, const std::function<void(WindowHandle)>& act);
    void FillIn(WindowHandle dialog, const Entries& entries);
    void FillIn(WindowHandle dialog, int field, const std::string& text);
    void PickNamed(WindowHandle dialog, int popup, const std::string& entry);

    // --- In the window of an object
    void Draw(int32_t shapeTool, const Point2D& from, const Point2D& to);
    void DrawPolygon(const std::vector<Point2D>& corners);
    void TypeText(const Point2D& at, const std::string& text, const char* family, const char* style, int size);
    void ApplyAndClose();

    // --- In the document
    void SelectSurfaces(const std::function<bool(const Surface3D&)>& isWanted); // of those that show
    void Paint(const Look& look);
    void Fill(const std::string& color);
    void SetLights(const std::vector<Lamp>& lamps);
    void MoveBy(const Vector3& distance);
    void RotateBy(const Vector3& degrees);
    void InObjectsPalette(int row, const std::function<void(PixelPoint name)>& act);
    void LookFrom(int lens, int around, int above);

    // --- Files, in `folder`
    void AnswerFileDialog(const std::string& name, int typeFromOne = 0); // 0: the type is left alone
    void Open(const std::string& name);
    void OpenSample(const std::string& name); // a copy of it
    void SaveAs(const std::string& name, int typeFromOne = 0);
    void Import(const std::string& name);
    void AnswerPictureWidth(int32_t pixels);
    void AnswerSequenceDialog(const std::string& name, int frames); // as "turn.eps"
    void AnswerWithOk();
    void ExportArtwork(const std::string& name); // its extension tells the format
    void ExportPicture(const std::string& name, int32_t width);
    void PrintToFile(const std::string& name);

    // For people to look at: into the folders that VERTISCAPE_SAMPLES and VERTISCAPE_PICTURES name, if they do.
    void KeepAsSample(const std::string& name);
    void KeepPicture(const std::string& name, const ReadPicture& picture);

    ReadPicture Shown(); // in the view of the front window

private:
    void ExpectFrameUpToDate(int16_t after);
    const Surface3D* SurfaceAt(const IntPoint& point);
    void PickColor(WindowHandle palette, int swatch, const std::string& name);
    void DragLamp(WindowHandle palette, const Point2D& from, const Point2D& to);
};

std::vector<Surface3D*> SurfacesOf(Object3D& object); // of all its parts
std::string SamplePath(const std::string& name);
