#pragma once

#include "App/Art/Lists/ArtList.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Text/FontList.h"
#include "App/Art/UserInterface.h"
#include "App/Geometry/View/Camera.h"
#include "App/IO/Export/PsOutput.h"
#include "App/IO/Native/NativeDocument.h"
#include "App/Scene/Light.h"
#include "App/Scene/Objects/Scene3D.h"
#include "Tests/App/Art/RasterPort.h"
#include "Tests/App/Art/Text/FakeFontLibrary.h"

#include <memory>
#include <string>

// What files need around them, while it exists: ports, texts, and the fonts Courier, Kestrel (the default), the
// Japanese Mincho and a few whose names mean something else in files. It notes the alerts.
class FileSurroundings : public UserInterface {
public:
    FileSurroundings();
    ~FileSurroundings() override;

    std::string LoadUIString(int group, int index) override;
    void ErrorAlert(int error) override { alerts += "error " + std::to_string(error) + ";"; }
    void FailureAlert(int failure) override { alerts += "failure " + std::to_string(failure) + ";"; }
    void NoMemoryAlert() override { alerts += "no memory;"; }
    std::string UserColorsPath() override { return userColors; }
    std::string FactoryColorsPath() override { return factoryColors; }

    std::string alerts;
    std::string userColors;
    std::string factoryColors;

private:
    RasterPorts ports;
    FakeFontLibrary library;
    std::unique_ptr<FontList> fonts;
};

// Art with its paint. The table begins with a default attribute and has a dictionary.
struct Drawing2D {
    Drawing2D();

    // A whole file, and the art alone.
    std::string Write(WriteMode mode, PreviewKind preview = kPlainFile);
    std::string WriteBody(WriteMode mode = kWriteLM6);
    uint32_t Read(const std::string& text, uint32_t options = 0); // in place of the art; answers the status

    Art& Add(Art* object, int32_t attrIndex);

    PaintAttributeTable attributes;
    std::unique_ptr<ArtList> art = std::make_unique<ArtList>();
};

// All that a document's file holds. It begins without any attribute.
struct Document3D {
    NativeDocument Parts() { return {scene, camera, attributes, lights, pageRect, printRect}; }
    std::string Write(int32_t version);
    uint32_t Read(const std::string& text); // answers the losses

    PaintAttributeTable attributes;
    Scene3D scene;
    Camera camera;
    OwningList<Light> lights;
    IntRect pageRect = {-306, -396, 306, 396};
    IntRect printRect = {-276, -366, 276, 366};
};

// Takes so many bytes and no more, like a disk that runs full.
class FillingStream : public std::ostream {
public:
    explicit FillingStream(std::size_t room);

private:
    std::unique_ptr<std::streambuf> buffer;
};

ColorValue CustomColor(const char* name, float c, float m, float y, float k, float tint = 1);
// With its outlines, at the origin.
Art* NewTextArt(const std::string& bytes, const char* font = "Kestrel", int16_t size = 12, bool horizontal = true);
