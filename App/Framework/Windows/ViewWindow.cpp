/*
 * Keeps the middle of a pasteboard in place while its window changes size, supplies the scrolling
 * base class with its geometry and routes commands to the window's processor. The zoomed
 * pasteboard plus a margin on each side gives the scroll size, and the same figures give the
 * rectangles of the drawing port. CreateViewContents has to succeed first, as it makes the port
 * and the processor; PrepareView then settles page, margins and offsets.
 */
#include "App/Framework/Windows/ViewWindow.h"

#include "App/Art/Artwork.h"
#include "App/Commands/CommandProcessor.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Dialogs/Dialog.h"
#include "App/Framework/Services/Keyboard.h"
#include "App/Geometry/Saturate.h"
#include "App/Geometry/View/GfxPort.h"
#include "App/System/Failure.h"

#include <cmath>

ViewWindow::ViewWindow(Application* owner, WindowKindCode kindCode) : ScrollDocWindow(owner, kindCode)
{
    untitled = true;
    owner->ShowToolName(Application::kCurrentToolName);
}

ViewWindow::~ViewWindow() = default;

// With two decimals, unless both are 0.
static std::string Percentage(float factor)
{
    // Counts hundredths of a percent: a factor of 0.0605 gives 605, which is 6 whole and 5 over.
    const long hundredths = std::lround(factor * 10000.0);
    const std::string whole = std::to_string(hundredths / 100);
    // Adding 100 and dropping the first digit keeps a leading zero: 5 becomes 105 and then "05".
    return hundredths % 100 == 0 ? whole : whole + DecimalSeparator + std::to_string(100 + hundredths % 100).substr(1);
}

void ViewWindow::SetTitle(const std::string& name)
{
    // The bare name is kept apart from the caption, so that SetTitleFromName can build the caption
    // again without adding a second percentage.
    documentName = name;
    ScrollDocWindow::SetTitle(documentName + " <" + Percentage(ZoomFactor()) + "%>");
}

// Runs `resize` and then brings the same spot of the pasteboard back to the middle of the view. If
// the view has kept its size, the offsets are left alone.
void ViewWindow::KeepMiddle(const std::function<void()>& resize)
{
    const IntRect before = GetViewRect();
    // Measured from the pasteboard's corner, because the margins may change below. A centre at 900
    // with a margin of 200 is remembered as 700, which a margin of 350 puts at 1050.
    const IntPoint middle = {CenterPoint().x - hMargin, CenterPoint().y - vMargin};
    resize();
    if (GetViewRect() == before)
        return;
    // The margins must fit the new view before the point is centred, since its place in the
    // content depends on them.
    ComputeMargins();
    CentreOn(middle);
    FitToWindow();
}

// Beside a maximized window it becomes maximized too, around the middle that it was prepared with.
void ViewWindow::Show()
{
    KeepMiddle([this] { ScrollDocWindow::Show(); });
}

// New objects are put into the middle. A maximized window is restored while another is in front, and it follows the
// main frame, which the desktop maximizes only after the first document is there.
bool ViewWindow::OnSize(int32_t width, int32_t height)
{
    const bool isMaximized = IsZoomed(handle);
    // True on the way into the maximized state, within it and on the way out. The exchange stands
    // on the left so that it runs on each call; behind the || it would be skipped while maximized,
    // and the later restore would go unnoticed.
    const bool followsFrame = std::exchange(wasMaximized, isMaximized) || isMaximized;
    // An ordinary resize, or one while hidden or minimized, goes to the base class without
    // recentring.
    if (!(followsFrame || areBeingArranged) || !IsVisible() || IsIconic(handle))
        return ScrollDocWindow::OnSize(width, height);
    bool answer = false;
    KeepMiddle([&] { answer = ScrollDocWindow::OnSize(width, height); });
    return answer;
}

// A window that already has the focus answers true without touching the bar again.
bool ViewWindow::TakeFocus()
{
    if (!CanTakeFocus())
        return false;
    if (!HasFocus()) {
        ScrollDocWindow::TakeFocus();
        ShowDefaultItemOfBar(true);
    }
    return true;
}

bool ViewWindow::LoseFocus()
{
    if (HasFocus()) {
        ScrollDocWindow::LoseFocus();
        ShowDefaultItemOfBar(false);
    }
    return true;
}

void ViewWindow::ShowDefaultItemOfBar(bool show)
{
    if (Dialog* const bar = GetViewBar()) {
        BeginUpdate();
        bar->ShowDefaultItem(show);
        EndUpdate();
    }
}

// Without a processor the command goes the base class's way. Running out of memory is reported to
// the user here, and the caller still gets the result.
int ViewWindow::DoCommand(Command* command)
{
    if (!commandProcessor)
        return ScrollDocWindow::DoCommand(command);
    const int result = commandProcessor->DoCommand(command);
    if (result == kFailOutOfMemory)
        application->NoMemoryAlert();
    return result;
}

// Goes by the kind of window and not by what it can reach: an object window answers null here even
// if GetScene would find a scene.
Scene3D* ViewWindow::GetEditedScene()
{
    return GetResourceId() == kDocumentWindowId ? GetScene() : nullptr;
}

Artwork* ViewWindow::GetEditedArtwork()
{
    return GetResourceId() == kObjectWindowId ? GetArtwork() : nullptr;
}

// Where there is no edited scene, GetArtwork must not answer null, for its result is dereferenced.
CommandTarget ViewWindow::GetCommandTarget()
{
    if (Scene3D* const scene = GetEditedScene())
        return *scene;
    return *GetArtwork();
}

ArtList* ViewWindow::GetArtList()
{
    // Points into the artwork, so the list is not the caller's to delete and lasts no longer than
    // the artwork.
    return GetArtwork() ? &GetArtwork()->children : nullptr;
}

void ViewWindow::ClearUndo()
{
    if (commandProcessor)
        commandProcessor->Clear();
}

int ViewWindow::TrimUndo()
{
    return commandProcessor ? commandProcessor->Trim() : 0;
}

// Null counts as not undoable, so the callers can pass on what the processor gives them.
static bool IsUndoable(const Command* command)
{
    return command && command->TestFlags(kCmdUndoable);
}

bool ViewWindow::CanUndo()
{
    return commandProcessor && IsUndoable(commandProcessor->UndoCommand());
}

bool ViewWindow::CanRedo()
{
    // Redo is refused while a sequence is being set up; undo has no such condition.
    return commandProcessor && IsUndoable(commandProcessor->RedoCommand()) && drawMode != kSequenceDrawMode;
}

// Succeeds only with a port, a GfxPort and a processor. After a failure, the parts already made
// stay with their smart pointers.
bool ViewWindow::CreateViewContents(WindowHandle view)
{
    viewPort.reset(NewDrawingPort(view, pasteboardWidth, pasteboardHeight));
    if (!viewPort)
        return false;
    UpdatePortGeometry();
    if (!viewPort->Resize(GetClientRect()))
        return false;
    // NewGfxPort may itself be null; then no processor is created and the answer is false.
    gfxPort.reset(NewGfxPort ? NewGfxPort(view) : nullptr);
    if (gfxPort)
        commandProcessor.reset(CommandProcessor::Create(*this));
    return commandProcessor != nullptr;
}

// Each step builds on earlier ones: the printer may change the page, newPage records the outcome,
// and the margins enter the scroll size from which UpdateScrollBars takes its ranges.
bool ViewWindow::PrepareView()
{
    UpdatePageFromPrinter();
    newPage = GetPageRects();
    ComputeMargins();
    CentrePasteboard();
    UpdateScrollBars();
    NoteViewChange();
    return true;
}

// The port gets the whole view as its visible and clip rectangles, but only the pasteboard's part
// of it as content. With the view at {0, 0, 600, 400} and margins of 200, that part is {200, 200,
// 600, 400}.
void ViewWindow::UpdatePortGeometry()
{
    if (!viewPort)
        return;
    const IntRect visible = GetClientRect();
    IntRect shownContent;
    IntRectIntersect(GetContentRect(), visible, shownContent);
    viewPort->SetVisibleRect(visible);
    viewPort->SetContentRect(shownContent);
    viewPort->SetScrollOrigin(scrollX, scrollY);
    viewPort->SetClipRect(visible);
}

void ViewWindow::FlushView()
{
    viewPort->InvalidateAll();
}

void ViewWindow::ExposeScrolledStrips(int32_t dx, int32_t dy, bool)
{
    // Called before the offsets change, so `old` is what was visible before the move. If it spans
    // 300 to 900, a dx of 20 uncovers 280 to 300 on the left, and -20 uncovers 900 to 920 on the
    // right.
    const IntRect old = GetClientRect(), next = Moved(old, -dx, -dy);
    viewPort->SetContentRect(old);
    if (dx != 0)
        viewPort->UnionInvalidRect(
            {dx > 0 ? next.left : old.right, old.top, dx > 0 ? old.left : next.right, old.bottom});
    // Each strip has the old extent along the other axis. That suffices because ScrollTo moves one
    // axis at a time.
    if (dy != 0)
        viewPort->UnionInvalidRect(
            {old.left, dy > 0 ? next.top : old.bottom, old.right, dy > 0 ? old.top : next.bottom});
}

void ViewWindow::ViewOptionChanged(int32_t)
{
    ComputeMargins();
    viewPort->SetVisibleRect(GetClientRect());
    viewPort->InvalidateContent(GetClientRect());
}

int32_t ViewWindow::ContentWidth() const
{
    return SaturatingInt(static_cast<double>(ZoomFactor()) * pasteboardWidth * hScale);
}

int32_t ViewWindow::ContentHeight() const
{
    return SaturatingInt(static_cast<double>(ZoomFactor()) * pasteboardHeight * vScale);
}

uint16_t ViewWindow::ScrollWidth() const
{
    // The margin counts on both sides: 1296 pixels with margins of 200 make 1696.
    return static_cast<uint16_t>(ContentWidth() + 2 * hMargin);
}

uint16_t ViewWindow::ScrollHeight() const
{
    return static_cast<uint16_t>(ContentHeight() + 2 * vMargin);
}

IntRect ViewWindow::GetContentRect() const
{
    return Moved({0, 0, ContentWidth(), ContentHeight()}, hMargin, vMargin);
}

// In content coordinates, margins included, which is why KeepMiddle subtracts them.
IntPoint ViewWindow::CenterPoint() const
{
    const IntRect visible = GetClientRect();
    return {visible.left + WidthOf(visible) / 2, visible.top + HeightOf(visible) / 2};
}

void ViewWindow::SetDrawMode(int mode)
{
    drawMode = mode;
}

void ViewWindow::RefreshMarked()
{
    IntRect invalid, visible, shown;
    // The mode is tested first, so that in other modes the invalid rectangle is not taken from the
    // port.
    if (drawMode != kSequenceDrawMode || !viewPort->TakeInvalidRect(invalid))
        return;
    viewPort->SetVisibleRect(GetClientRect());
    IntRectIntersect(invalid, GetClientRect(), visible);
    // Cutting to the view and then to the pasteboard keeps the highlight out of the margins.
    IntRectIntersect(visible, GetContentRect(), shown);
    DrawHighlight(shown);
}
