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
#include "App/System/Failure.h"
#include "Platform/Kernel/Files/Drafts.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Resources/StringIds.h"

namespace {

// 0 when it is no document, or not of the variant that is asked for.
FourCharCode CheckedVariant(const FileSpec& file, FourCharCode variant)
{
    if (variant == 0)
        variant = RecognizeNativeFile(*OpenFileStream(file, kBinaryStream));
    return VersionOfVariant(variant) && CheckNativeHeader(*OpenFileStream(file, kBinaryStream), variant) ? variant : 0;
}

int DefaultNameOf(const Object3D& object)
{
    switch (object.GetType()) {
    case kTypeGGroup:
        return kNameOfGroup;
    case kTypeGObject:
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
        return kVisitParts;
    };
}

void AddWarning(int text)
{
    AddReadingWarning(LoadUIString(kStringsText, text).c_str());
}

// There is one when the program, or the machine, ended while the file was saved.
bool WarnOfOldFile(const FileSpec& file)
{
    const std::string old = LastBackupPath(FinalPath(file.FileSystemName()));
    if (old.empty())
        return false;
    AddWarning(kReadingTextOldFile);
    AddReadingWarning(NamePart(old).c_str());
    return true;
}

void WarnOfLosses(uint32_t losses, const FileSpec& file)
{
    if (losses & kLostEnd)
        AddWarning(kReadingTextIncomplete);
    if (losses & kLostSurfaces)
        AddWarning(kReadingTextSurfacesLost);
    if (losses != 0)
        WarnOfOldFile(file);
}

void TellWhyItIsNoDocument(const FileSpec& file)
{
    if (!FileSpecExists(file))
        userInterface->FailureAlert(kFailureCannotOpen);
    else if (WarnOfOldFile(file))
        ReportReadingWarnings();
    else
        userInterface->ErrorAlert(kErrorUnknownFormat);
}

// Runs inside a FailureTrap.
std::unique_ptr<StoredDocument> Read(const FileSpec& file, FourCharCode variant, const DocumentWindow& window)
{
    auto stored = std::make_unique<StoredDocument>(
        StoredDocument{variant, std::make_unique<Scene3D>(), window.GetCamera(), window.GetPageRects()});
    Scene3D& scene = *stored->scene;
    if (!scene.InitAttributes())
        RaiseFailure(__FILE__, __LINE__, kFailOutOfMemory);
    PaintAttributeTable& attributes = *scene.attributeTable;
    attributes.DeleteAll();

    NativeReader reader(file);
    const uint32_t losses =
        reader.ReadObject({scene, stored->camera, attributes, *scene.lights, stored->rects.page, stored->rects.print});
    WarnOfLosses(losses, file);
    AddCustomColorsOf(attributes, *attributes.dictionary);

    const auto width = static_cast<float>(window.pasteboardWidth);
    stored->camera.SetViewportSize(width, static_cast<float>(window.pasteboardHeight));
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
    variant = CheckedVariant(file, variant);
    if (variant == 0) {
        TellWhyItIsNoDocument(file);
        return nullptr;
    }
    std::unique_ptr<StoredDocument> stored;
    const int failure = FailureTrap::Run([&] {
        const BusyCursorGuard busy;
        stored = Read(file, variant, window);
    });
    if (failure != kFailNone && failure != kFailUserCancel)
        userInterface->NoMemoryAlert();
    return stored;
}
