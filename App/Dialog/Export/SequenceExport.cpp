/*
 * Writes the frames of a sequence as numbered pictures, as one artwork file for each frame, or as
 * a single artwork file that holds them all. ExportFrames drives a run: Prepare finds the folder,
 * the area around all frames and the size in pixels, and Write relies on these three for its
 * output. A frame is drawn from a fresh copy of the document's scene, made for its share of the
 * way and dropped after use. Polling and the view's renderer both report a cancel through
 * wasCancelled, which helps to decide whether the scene is moved back at the end.
 */
#include "App/Dialog/Export/SequenceExport.h"

#include "App/Art/Picture/RasterArt.h"
#include "App/Art/UserInterface.h"
#include "App/Commands/Transform/MoveBackCommand.h"
#include "App/Document/Export/ExportDocument.h"
#include "App/Document/Export/ViewPicture.h"
#include "App/Document/Export/WindowArt.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Dialogs/Progress.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/PixelGeometry.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/IO/Streams/FileStreams.h"
#include "App/IO/Streams/FileTypes.h"
#include "App/PlugIn/FileFormatRegistry.h"
#include "App/Scene/Objects/Scene3D.h"
#include "App/System/Failure.h"
#include "App/System/ScopedValue.h"
#include "Platform/User/User.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

#include <cstdio>

namespace {

// One run. What answers false or null has told the user, unless the user has cancelled.
class SequenceExport {
public:
    // Document and settings are kept as references and have to outlive the run. The format is read
    // here already, so it must be set.
    SequenceExport(DocumentWindow& document, const SequenceExportSettings& settings)
        : document(document),
          settings(settings),
          type(settings.format->GetType()),
          isVectorView(document.IsVectorViewType())
    {
    }

    // The order matters: AskForSize needs the area that Measure has gathered, and a step that
    // answers false ends the run before anything is written.
    bool Prepare() { return AskForFolder() && Measure() && AskForSize(); }
    bool Write();

    // Set only while frames are rendered or written. Leaving one of the questions in Prepare does
    // not count, so the scene is not moved back then.
    bool wasCancelled = false;

private:
    std::string PathOf(int32_t frame) const;
    bool AskForFolder();
    Rect2D AreaOf(Scene3D& shown) const;
    bool Measure();
    bool AskForSize();

    std::unique_ptr<Scene3D> SceneOf(int32_t frame) const;
    std::unique_ptr<RasterArt> RenderThroughView(std::unique_ptr<Scene3D> scene);
    std::unique_ptr<RasterArt> RenderPicture(int32_t frame);
    WindowArt RenderArt(int32_t frame, bool selectedOnly);
    bool GoesOn();

    bool WritePicture(int32_t frame);
    bool WriteArtwork(int32_t first, int32_t end);

    DocumentWindow& document;
    const SequenceExportSettings& settings;
    const FourCharCode type;
    const bool isVectorView;
    std::string folder;
    Rect2D pageArea; // around all frames, so that they fit one upon another
    PictureSize size;
};

// With firstFrame 7, frame 2 gets the number 0009. For a single file the number stays empty, and
// all frames share one path.
std::string SequenceExport::PathOf(int32_t frame) const
{
    char number[16] = "";
    if (!settings.oneFile)
        std::snprintf(number, sizeof number, "%04d", settings.firstFrame + frame);
    return folder + settings.baseName + number + '.' + settings.format->PlainExtension();
}

bool SequenceExport::AskForFolder()
{
    constexpr int kOtherFolderButton = 3;
    // Starts as if another folder had been asked for, so that the first turn shows the file
    // dialog. A later turn comes only from that button in the alert; any answer but it and Yes
    // gives up.
    for (int answer = kOtherFolderButton; answer != kAlertYes;) {
        FileSpec chosen;
        if (answer != kOtherFolderButton ||
            !application->AskSaveFileName(chosen, LoadUIString(kStringsFileDialogs, kPromptSequenceFolder),
                                          settings.baseName))
            return false;
        folder = chosen.GetName();
        bool exists = false;
        // One file that exists is enough to ask, and the answer then holds for all frames.
        for (int32_t frame = 0; frame < settings.frameCount && !exists; ++frame)
            exists = FileSpecExists(FileSpec(PathOf(frame).c_str()));
        answer = exists ? RunAlert(kTemplateReplaceFrames, "", kAlertCancel) : kAlertYes;
    }
    return true;
}

std::unique_ptr<Scene3D> SequenceExport::SceneOf(int32_t frame) const
{
    // The last frame is to reach the end of the way: 24 frames make 23 steps, from 0/23 to 23/23.
    // A single frame would divide by zero without the lower limit, and shows the start.
    const int32_t steps = std::max(settings.frameCount - 1, 1);
    std::unique_ptr<Scene3D> scene = document.scene->CloneOnItsWay(static_cast<double>(frame) / steps);
    if (!scene)
        application->NoMemoryAlert();
    return scene;
}

Rect2D SequenceExport::AreaOf(Scene3D& shown) const
{
    return isVectorView ? document.cameraMapping->BoxToPageRect(shown.Bounds()) : PictureAreaOf(document, shown, false);
}

bool SequenceExport::Measure()
{
    // Goes through all frames before the first is written, since they share one area and one size.
    // Only one copy of the scene exists at a time.
    for (int32_t frame = 0; frame < settings.frameCount; ++frame) {
        const std::unique_ptr<Scene3D> scene = SceneOf(frame);
        if (!scene)
            return false;
        // Frames without extent add nothing. Until one with extent is found, the area is simply
        // replaced, so that an empty rectangle never enters the union.
        if (const Rect2D area = AreaOf(*scene); HasExtent(pageArea))
            pageArea.Union(HasExtent(area) ? area : pageArea);
        else
            pageArea = area;
    }
    return true;
}

bool SequenceExport::AskForSize()
{
    // Artwork of a vector view is written from the scene's own shapes and needs no size in pixels.
    if (isVectorView && settings.IsArtwork())
        return true;
    // A negative inset widens the area by one unit on each side.
    if (isVectorView)
        pageArea.Inset(-1, -1);
    else if (!HasExtent(pageArea)) // all lies beyond what the view can show, and the frames are blank
        pageArea = PasteboardOf(document);
    const std::optional<PictureSize> chosen = AskForSizeOfPicture(pageArea, settings.IsArtwork());
    size = chosen.value_or(size);
    return chosen.has_value();
}

// The view type asks the document for its scene.
std::unique_ptr<RasterArt> SequenceExport::RenderThroughView(std::unique_ptr<Scene3D> scene)
{
    // The copy stands in for the document's scene only during this call; the document has its own
    // again on return.
    const ScopedValue shown(document.scene, std::move(scene));
    std::unique_ptr<RasterArt> picture;
    const int result = PictureOfArea(document, picture, pageArea, kOffscreenScene, size.width, size.height);
    wasCancelled = result == kOffscreenCancelled;
    if (result == kOffscreenNoMemory)
        application->NoMemoryAlert();
    return picture;
}

std::unique_ptr<RasterArt> SequenceExport::RenderPicture(int32_t frame)
{
    std::unique_ptr<RasterArt> picture;
    // Other views are drawn by the document's own view type, vector views by way of their artwork.
    // Null means that a step has failed or was cancelled.
    if (!isVectorView) {
        if (std::unique_ptr<Scene3D> scene = SceneOf(frame))
            picture = RenderThroughView(std::move(scene));
    } else if (const WindowArt art = RenderArt(frame, false))
        picture = RasterizeArea(art, pageArea, size.width, size.height);
    // The resolution does not change the number of pixels, which the size alone determines.
    if (picture)
        picture->resolution = size.resolution;
    return picture;
}

WindowArt SequenceExport::RenderArt(int32_t frame, bool selectedOnly)
{
    // A view that is not a vector view gives a picture of the whole area, whatever selectedOnly
    // says.
    if (!isVectorView)
        return WindowArt::OfPicture(document, PlacedOnPage(RenderPicture(frame), pageArea));
    const std::unique_ptr<Scene3D> scene = SceneOf(frame);
    return scene ? WindowArt::OfScene(document, *scene, selectedOnly) : WindowArt::OfPicture(document, nullptr);
}

bool SequenceExport::GoesOn()
{
    // Adds to what a renderer may have set before, so that a cancel once seen is not lost by a
    // later poll.
    wasCancelled |= ProgressPollCancel();
    return !wasCancelled;
}

bool SequenceExport::WritePicture(int32_t frame)
{
    const std::unique_ptr<RasterArt> picture = RenderPicture(frame);
    ProgressStep();
    // Polls between rendering and writing, so that a frame finished after a cancel leaves no file.
    return picture && GoesOn() && ExportPicture(*picture, FileSpec(PathOf(frame).c_str()), type);
}

// In one file. What stands still is in it only once, with the first frame.
bool SequenceExport::WriteArtwork(int32_t first, int32_t end)
{
    const FileSpec file(PathOf(first).c_str());
    const auto writeFrames = [&](FileDraft& draft) {
        const std::unique_ptr<std::ostream> stream = draft.Open(ModeOfType(type));
        PsOutput output;
        SetUpForWindow(output, document, kWriteLM6, type == kFileTypeEps ? kNoPreview : kPlainFile);
        const PsOutput::Attachment attachment(output, *stream);
        for (int32_t frame = first; frame < end; ++frame) {
            // Frames after the first bring only what is selected in their copy. With one frame to
            // a file, this condition is never met and each file is complete.
            const WindowArt art = RenderArt(frame, frame > first);
            ProgressStep();
            // Leaves by a failure, not by a return, so that WriteOrTell learns that the draft is
            // not whole. Art that is missing takes the same way as a cancel, as the user has been
            // told of it already.
            if (!art || !GoesOn())
                RaiseFailure(__FILE__, __LINE__, kFailUserCancel);
            const ScopedValue lent(art.attributes->dictionary, document.GetColorDictionary());
            // The header is written once, from the first frame's art, but with the corners of the
            // area around all frames.
            if (frame == first)
                output.BeginDocument(art.list, art.attributes, pageArea.MinCorner(), pageArea.MaxCorner());
            // Each list has to set its own paints, and must not build on what the frame before has
            // left.
            output.ResetPaintState();
            art.list->WriteLM(output, art.attributes);
        }
        output.EndDocument();
    };
    return WriteOrTell(file, [&](FileDraft& draft) { return FailureTrap::Run([&] { writeFrames(draft); }); });
}

bool SequenceExport::Write()
{
    const ProgressScope progress(kProgressMessageRendering, settings.frameCount, true, settings.firstFrame);
    const BusyCursorGuard busy;
    // For 24 frames in one file the loop below runs once, with the range 0 to 24; otherwise it
    // runs 24 times with one frame each. WritePicture knows only single frames, so oneFile must be
    // off for pictures, as the dialog sees to.
    const int32_t framesInFile = settings.oneFile ? settings.frameCount : 1;
    bool isWritten = IsProgressShown();
    for (int32_t frame = 0; frame < settings.frameCount && isWritten; frame += framesInFile)
        isWritten = settings.IsArtwork() ? WriteArtwork(frame, frame + framesInFile) : WritePicture(frame);
    if (!isWritten)
        GoesOn(); // a renderer may have been the one to see the cancel
    return isWritten;
}

} // namespace

bool SequenceExportSettings::IsArtwork() const
{
    return format->GetType() == kFileTypeText || format->GetType() == kFileTypeEps;
}

bool ExportFrames(DocumentWindow& document, const SequenceExportSettings& settings)
{
    SequenceExport run(document, settings);
    const bool isWritten = run.Prepare() && run.Write();
    if (isWritten && preferences.beepWhenDone)
        MessageBeep(0);
    // After success the user's option decides. After a cancel the scene is moved back in any case,
    // and after another failure it stays as it is.
    if (isWritten ? settings.restoreAfterExport : run.wasCancelled)
        document.DoCommand(document.NewCommand<MoveBackCommand>(*document.scene));
    return isWritten;
}
