/*
 * Fits the page mapping to the window, draws an empty page, and passes presses on to a test or to
 * the current tool. Each press is noted before it is passed on. A file is the single line in
 * content, which reading fills and writing puts out.
 */
#include "Tests/App/Framework/PlainView.h"

#include "App/Art/Artwork.h"
#include "App/Framework/Application/Tools.h"
#include "App/IO/Streams/FileStreams.h"
#include "App/System/Failure.h"

#include <iostream>

std::shared_ptr<Artwork> PlainView::NewEmptyArtwork()
{
    return std::shared_ptr<Artwork>(new Artwork);
}

void PlainView::UpdatePortGeometry()
{
    ViewWindow::UpdatePortGeometry();
    const IntRect content = GetContentRect();
    mapping.SetDeviceRect({content.left, content.top}, {content.right, content.bottom});
    mapping.SetPageRect({0, 0}, {static_cast<float>(pasteboardWidth), static_cast<float>(pasteboardHeight)});
    viewMapping = &mapping;
}

void PlainView::DrawContents(const IntRect& rect, PaintRecord* paint)
{
    // Set before the screen phase opens and cleared after it has closed, so the whole phase draws
    // into this paint.
    viewPort->SetExternalDC(paint);
    viewPort->BeginScreen();
    viewPort->EraseRect(rect);
    DrawPageFrame(rect);
    DrawPageMarks(rect);
    viewPort->EndScreen();
    viewPort->ClearExternalDC();
}

void PlainView::ViewMouseDown(const EventRecord& event)
{
    presses.push_back(event);
    const IntPoint point = {event.x, event.y};
    if (onPress)
        onPress(event);
    else if (CurrentTool == kHandTool)
        HandTool(point);
    else if (CurrentTool == kZoomInTool)
        ZoomIn(point);
    else if (CurrentTool == kZoomOutTool)
        ZoomOut(point);
    else if (CurrentTool == kPageTool)
        DoCommand(TrackPagePlacement(point));
}

bool PlainView::ReadFile(const FileSpec& file, FourCharCode)
{
    std::getline(*OpenFileStream(file, kTextStream), content);
    // Taken over even if the line is empty and the reading counts as failed.
    fileSpec = file;
    untitled = false;
    return !content.empty();
}

bool PlainView::WriteFile(const FileSpec& file, FourCharCode type)
{
    writtenType = type;
    const int failure = WriteWholeFile(file, [this](FileDraft& draft) {
        *draft.Open(kTextStream) << content;
        // The failure is reported after the text has gone into the draft, so a test can see how a
        // save that breaks off is dealt with.
        return content == "full" ? kFailDiskFull : kFailNone;
    });
    if (failure == kFailNone)
        fileSpec.RememberState();
    return failure == kFailNone;
}
