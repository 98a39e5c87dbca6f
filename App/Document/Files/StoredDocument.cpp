/*
 * Reads native documents apart from the window that will show them, and judges what a document
 * would lose in an older format. ReadStoredDocument settles the variant from the file, then lets
 * Read build the scene under a FailureTrap, while anything odd is gathered as warnings for the
 * caller to show. HoldsMoreThan compares the camera, the page and the objects with what the
 * version of a variant can store, and is content with the first loss.
 */
#include "App/Document/Files/StoredDocument.h"

#include "App/Art/ObjectNames.h"
#include "App/Document/Files/WarningsDialog.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/IO/Import/ReadingWarnings.h"
#include "App/IO/Native/NativeDocument.h"
#include "App/IO/Native/NativeReader.h"
#include "App/IO/Streams/FileStreams.h"
#include "App/Scene/Light.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Surfaces/Surface3D.h"
#include "App/System/Failure.h"
#include "Resources/StringIds.h"

#include <algorithm>
#include <tuple>

namespace {

// 0 when it is no document, or not of the variant that is asked for.
FourCharCode CheckedVariant(const FileSpec& file, FourCharCode variant)
{
    if (variant == 0)
        variant = RecognizeNativeFile(*OpenFileStream(file, kBinaryStream));
    // The file is opened anew, so that the header is checked from its beginning even after the
    // recognition has read from it. An unknown variant has version 0 and is refused without that.
    return VersionOfVariant(variant) && CheckNativeHeader(*OpenFileStream(file, kBinaryStream), variant) ? variant : 0;
}

int DefaultNameOf(const Object3D& object)
{
    switch (object.GetType()) {
    case kTypeGGroup:
        return kNameOfGroup;
    case kTypeGObject:
        // The kind of an extension serves as the number of its name, so the kinds and the name
        // strings have to stay in step.
        return object.extension ? static_cast<int>(object.extension->kind) : kNameOfObject;
    case kTypeArtGObject:
        return kNameOfPlacedArt;
    }
    return kNameOfUnknown;
}

auto NameObjectVisitor(Scene3D& scene)
{
    return [&scene](Object3D& object) {
        if (&object != &scene && !object.GetName())
            scene.AssignUniqueName(&object, DefaultNameOf(object));
        // Goes on into the parts even of objects that had a name, so nameless ones within a named
        // group are reached.
        return kVisitParts;
    };
}

// One that the program gives, with a number behind it. Surfaces from older files have the number alone.
bool IsUsualName(std::string_view name)
{
    const auto withoutNumber = [](std::string_view text) {
        // "Knob 12" gives "Knob ", with its space. For "12" nothing is found, and npos + 1 wraps
        // to 0, which leaves an empty text.
        return text.substr(0, text.find_last_not_of("0123456789") + 1);
    };
    if (withoutNumber(name).empty())
        return true;
    // Relies on the usual names having consecutive numbers from kNameOfBox to kNameOfObject. Both
    // sides lose their digits, so "Knob 12" matches a default of "Knob 1".
    for (int text = kNameOfBox; text <= kNameOfObject; ++text)
        if (withoutNumber(name) == withoutNumber(DefaultObjectName(text, 1)))
            return true;
    return false;
}

bool HasOwnName(const BaseObject& object)
{
    const char* const name = object.GetName();
    return name && !IsUsualName(name);
}

// Of a solid. Artwork is painted as it is written.
bool LosesPaint(const PaintAttribute& paint, int32_t version)
{
    const PaintAttribute standard;
    const auto styleOf = [](const PaintAttribute& stroke) {
        return std::tuple(stroke.lineWidth, stroke.lineCap, stroke.lineJoin, stroke.miterLimit, stroke.DashCount());
    };
    // Without a stroke colour no line is drawn, so its style is no loss.
    const bool hasStyle = paint.strokeColor.kind != kColorNone && styleOf(paint) != styleOf(standard);
    return (version < kSinceStrokeStyles && hasStyle) ||
           (version < kSinceShadeColor && paint.shadeColor.NotEquals(standard.shadeColor));
}

bool LosesOfObject(const Object3D& object, const PaintAttributeTable& attributes, int32_t version)
{
    if (version < kSinceObjectNames && (object.extension || HasOwnName(object)))
        return true;
    // The type is tested first, since only then is the cast to GObject valid. Parts of groups are
    // not looked at here; the walk in HoldsMoreThan brings them one by one.
    return object.GetType() == kTypeGObject &&
           std::ranges::any_of(static_cast<const GObject&>(object).surfaces, [&](const Surface3D* surface) {
               return (version < kSinceSurfaceNames && HasOwnName(*surface)) ||
                      LosesPaint(attributes[surface->GetAttrIndex()], version);
           });
}

void WarnOfLosses(uint32_t losses)
{
    if (losses & kLostEnd)
        AddReadingWarning(LoadUIString(kStringsText, kReadingTextIncomplete).c_str());
    if (losses & kLostSurfaces)
        AddReadingWarning(LoadUIString(kStringsText, kReadingTextSurfacesLost).c_str());
}

void TellWhyItIsNoDocument(const FileSpec& file, bool hasWarnings)
{
    // A missing file comes first, as it explains the rest. A warning already gathered says more
    // than the general message about an unknown format, so it takes its place.
    if (!FileSpecExists(file))
        userInterface->FailureAlert(kFailureCannotOpen);
    else if (hasWarnings)
        ReportReadingWarnings();
    else
        userInterface->ErrorAlert(kErrorUnknownFormat);
}

// Runs inside a FailureTrap.
std::unique_ptr<StoredDocument> Read(const FileSpec& file, FourCharCode variant, const DocumentWindow& window)
{
    // Camera and page rectangles start as the window's, so whatever the reader does not set keeps
    // those values.
    auto stored = std::make_unique<StoredDocument>(
        StoredDocument{variant, std::make_unique<Scene3D>(), window.GetCamera(), window.GetPageRects()});
    Scene3D& scene = *stored->scene;
    if (!scene.InitAttributes())
        RaiseFailure(__FILE__, __LINE__, kFailOutOfMemory);
    PaintAttributeTable& attributes = *scene.attributeTable;
    // Empties what InitAttributes may have put in, so that the table holds just the attributes of
    // the file.
    attributes.DeleteAll();

    NativeReader reader(file);
    const uint32_t losses =
        reader.ReadObject({scene, stored->camera, attributes, *scene.lights, stored->rects.page, stored->rects.print});
    // Losses are no failure: the document is still returned, with what could be read.
    WarnOfLosses(losses);
    // Files keep custom colours only in their attributes, so the dictionary is filled from these,
    // once they have been read.
    AddCustomColorsOf(attributes, *attributes.dictionary);

    const auto width = static_cast<float>(window.pasteboardWidth);
    stored->camera.SetViewportSize(width, static_cast<float>(window.pasteboardHeight));
    // The version is known only after reading. Files from before the page rectangles get a view as
    // wide as the pasteboard, and names for their nameless objects.
    if (reader.version < kSincePageRects) {
        stored->camera.SetViewSize(width);
        scene.Visit(NameObjectVisitor(scene));
    }
    return stored;
}

} // namespace

std::unique_ptr<StoredDocument> ReadStoredDocument(const FileSpec& file, FourCharCode variant,
                                                   const DocumentWindow& window)
{
    ClearReadingWarnings();
    // Comes after the clearing, which would wipe out its warning, and before the check, whose
    // failure may have to show it.
    const bool hasOldFile = WarnOfOldFile(file);
    variant = CheckedVariant(file, variant);
    if (variant == 0) {
        TellWhyItIsNoDocument(file, hasOldFile);
        return nullptr;
    }
    std::unique_ptr<StoredDocument> stored;
    const int failure = FailureTrap::Run([&] {
        const BusyCursorGuard busy;
        // When Read fails this assignment is never reached, so stored stays null and the caller
        // gets no half-read document.
        stored = Read(file, variant, window);
    });
    // A cancel is the user's own doing and needs no alert.
    if (failure != kFailNone && failure != kFailUserCancel)
        userInterface->NoMemoryAlert();
    return stored;
}

bool HoldsMoreThan(const DocumentWindow& window, FourCharCode variant)
{
    const int32_t version = VersionOfVariant(variant);
    const Camera& camera = window.GetCamera();
    // Without a version there is nothing to compare with, so no loss is reported.
    if (version == 0)
        return false;
    const auto loses = [&](Object3D& object) {
        // The scene is itself visited as an object, but its own name or extension does not count.
        const bool isLost =
            &object != window.scene.get() && LosesOfObject(object, *window.scene->attributeTable, version);
        return isLost ? kVisitStop : kVisitParts;
    };
    // The walk through all objects comes last, as the tests before it are cheap: a rolled camera
    // and a version below kSinceNamedViews answer true without it. FindStandardView gives
    // kStandardViewCount when the angles fit no standard view.
    return (version < kSinceNamedViews && (!camera.GetViews().IsEmpty() || camera.GetRoll() != 0)) ||
           (version < kSinceViewAngles && Camera::FindStandardView(camera.GetViewAngles()) == kStandardViewCount) ||
           (version < kSincePageRects && window.GetPageRects() != window.newPage) ||
           window.scene->Visit(loses) == kVisitStop;
}
