/*
 * Shows a surface, or the faces of a box as a cross, laid flat, and lets its art be edited there
 * and sent back through a command. Fill chooses what to show from the selection, and Load drops
 * the old drawing, builds the outlines and then fits the mapped art to them, an order that matters
 * because the art is scaled and moved by the outlines. ApplyToDocument goes the other way, with a
 * clone of the drawing. The shared state decides whether the view can be edited or shows only a
 * message, and most user actions look at it first.
 */
#include "App/Views/Generators/MappingWindow.h"

#include "App/Art/FreeObjects.h"
#include "App/Art/Paths/ThinnestStroke.h"
#include "App/Commands/CommandProcessor.h"
#include "App/Commands/Notices.h"
#include "App/Commands/Solids/KeptArrangement.h"
#include "App/Commands/Solids/SurfaceHeirs.h"
#include "App/Commands/Workspace.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Drawing/DrawingPort.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/PixelGeometry.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/PlugIn/Views/ViewHandlerSet.h"
#include "App/Scene/Objects/GObject.h"
#include "App/System/Failure.h"
#include "App/Views/Editor/MenuEnabling.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr IntRect kSizeWithoutOutlines = {0, 0, 300, 200};
constexpr int32_t kLeastViewSide = 200;
constexpr int32_t kRoomAround = 24; // the outlines, in all
constexpr int32_t kMessageInset = 10;

const PtrList<Surface3D>& SurfacesOf(const Object3D& solid)
{
    return static_cast<const GObject&>(solid).surfaces;
}

bool HasArt(const Surface3D* surface)
{
    // A surface with a list that is empty counts as bare, like one without a list.
    return surface->GetArtB(0) && !surface->GetArtB(0)->IsEmpty();
}

// As their outlines have grown with the art. Those that are thinner than any area stay so on solids of any size.
bool ScaleStrokes(Art& art, PaintAttributeTable& attributes, const Point2D& growth)
{
    constexpr double kUnnoticed = 1e-3;
    constexpr double kStepsInPoint = 1000; // so that a width comes out round again
    // The geometric mean of both directions, since a stroke has only one width: growth of 4 by 1
    // gives a factor of 2, so a width of 1.5 becomes 3. A factor that is zero, not finite or
    // within a thousandth of 1 leaves the strokes alone, and that counts as success.
    const double factor = std::sqrt(std::fabs(double{growth.x} * growth.y));
    if (!(factor > 0 && std::isfinite(factor) && std::fabs(factor - 1) > kUnnoticed))
        return true;
    IntList indexes;
    if (art.CollectAttrIndexes(indexes, false))
        return false;
    for (int32_t& index : indexes) {
        if (attributes[index].strokeColor.kind == kColorNone || attributes[index].lineWidth < kThinnestStroke)
            continue;
        // The change goes into a clone, as other art may use the same entry of the table.
        std::unique_ptr<PaintAttribute> scaled(attributes[index].Clone());
        if (!scaled)
            return false;
        const auto scale = [factor](float& length) {
            // Rounded to thousandths: 0.333333 grown by 3 gives 0.999999, which is stored as 1.
            length = static_cast<float>(std::round(length * factor * kStepsInPoint) / kStepsInPoint);
        };
        float phase, dashes[PaintAttribute::kMostDashes];
        int32_t count;
        scaled->GetDash(phase, dashes, count);
        std::ranges::for_each(dashes, dashes + count, scale);
        scale(phase);
        scale(scaled->lineWidth);
        scaled->SetDash(phase, dashes, count);
        // Written back through the reference, so the list keeps the order in which the indexes
        // were collected. The art takes them only after the loop, so a failure on the way leaves
        // it with its old ones.
        index = attributes.AddUnique(scaled.release());
        if (index == PaintAttributeTable::kNoIndex)
            return false;
    }
    indexes.SetCursor(0);
    art.TakeAttrIndexes(nullptr, indexes, false); // a picture has an index, too, but is not painted
    return true;
}

} // namespace

void OpenMappingWindow(DocumentWindow& document)
{
    PtrList<Object3D> objects;
    PtrList<Surface3D> surfaces;
    if (document.scene->CollectSelectedSurfaces(objects, surfaces) != 0)
        return application->NoMemoryAlert();
    // Only the first object and its first surface count from here on.
    if (surfaces.IsEmpty() || !IsFree(*objects[0]))
        return;
    if (ViewWindow* const open = application->FindObjectWindow(objects[0], kMappingWindow))
        static_cast<MappingWindow*>(open)->ShowSurface(*surfaces[0]);
    else
        ObjectWindow::Open(new MappingWindow(application, document, *objects[0], *surfaces[0]));
}

MappingWindow::MappingWindow(Application* owner, DocumentWindow& document, Object3D& object, Surface3D& surface)
    : ObjectWindow(owner, document, &object, kPlainWindowKind),
      surface(&surface)
{
}

bool MappingWindow::Arrange()
{
    // On opening there are no outlines yet, so this gives the fixed size without them. Fill then
    // builds them and enlarges the window.
    SetRect(ComputeWindowSize());
    Fill();
    return state != kNoMemory;
}

// --- Filling

void MappingWindow::ShowSurface(Surface3D& next)
{
    // If applying fails, the window keeps its surface and its unapplied art, but still comes to
    // the front.
    if (ApplyToDocument() == 0) {
        // Fill prefers the selection of the object, so this choice lasts only where that doesn't
        // settle on a surface.
        surface = &next;
        Fill();
    }
    Select();
}

// The same surface of the new object, or of the letter that its object has become in a word. Art that has not been
// applied stays.
void MappingWindow::Retarget(Object3D& toShow)
{
    Object3D* solid = nullptr;
    const auto findHeirs = [&] {
        // Both searches start from the old object and surface, so they must come before
        // ObjectWindow::Retarget replaces the object.
        solid = FindHeir(*object, toShow);
        if (solid && (solid->GetType() != kTypeGObject || SurfacesOf(*solid).IsEmpty()))
            solid = nullptr;
        if (solid)
            surface = &FindHeir(*surface, *object, *solid);
    };
    // A failure raised in the search is treated like an object without an heir.
    if (FailureTrap::Run(findHeirs) || !solid)
        return LoseObject();
    ObjectWindow::Retarget(*solid);
    // The cross is kept only if the new object is still mapped as one; otherwise the window goes
    // on with the single surface.
    sixFaceLayout = sixFaceLayout && (object->flags & kObjectMappedAsOne);
    // A window without changes can load everything again. With changes only the outlines are
    // renewed, because Load would drop the drawing.
    if (!IsDirty() && !IsEditingText())
        Load(CheckMapping());
    else if (!BuildOutlines())
        state = kNoMemory;
    ShowAnew();
}

bool MappingWindow::AppliesTo(const BaseObject& target) const
{
    return object && surface == &target;
}

// A drawing may be there without its outlines, for which there was no memory.
void MappingWindow::AppliedArtUndone()
{
    // Only a window that shows a message, has no changes and no text being typed is loaded afresh,
    // as the undone step may have removed the reason for the message.
    state == kUsable || IsDirty() || IsEditingText() ? ObjectWindow::AppliedArtUndone() : LoadAnew();
}

void MappingWindow::LoadAnew()
{
    Load(CheckMapping());
    ShowAnew();
}

void MappingWindow::Fill()
{
    if (!object)
        return;
    // Loading comes first because the size is measured from the new outlines, and the view is
    // centred only once the window has that size.
    Load(TakeSelectedSurfaces());
    GrowToOutlines();
    ComputeMargins();
    CenterView(kCenterOnPasteboard);
    ShowAnew();
    workspace->RefreshPalette(FollowingPalette::kObjects);
}

// With nothing selected it keeps to what it has shown.
MappingWindow::State MappingWindow::TakeSelectedSurfaces()
{
    const PtrList<Surface3D>& all = SurfacesOf(*object);
    const auto count = std::ranges::count_if(all, &Surface3D::IsSelected);
    if (count == 0)
        return CheckMapping();
    // The cross needs both the flag and all faces selected. Three selected faces of such a box
    // give kSeveralSurfaces, and one gives the plain view of that face.
    sixFaceLayout = (object->flags & kObjectMappedAsOne) && count == MapArtworkCommand::kBoxFaces;
    if (count > 1 && !sixFaceLayout)
        return kSeveralSurfaces;
    surface = *std::ranges::find_if(all, &Surface3D::IsSelected);
    return CheckMapping();
}

MappingWindow::State MappingWindow::CheckMapping() const
{
    // Art shared by the whole object suits only the cross, and art of single faces only the single
    // view. Without art there is no conflict, so either layout is usable.
    const bool isAsOne = object->flags & kObjectSharesArt;
    if (sixFaceLayout)
        return !isAsOne && std::ranges::any_of(SurfacesOf(*object), HasArt) ? kMappedByFaces : kUsable;
    return isAsOne && HasArt(surface) ? kMappedAsOne : kUsable;
}

void MappingWindow::Load(State found)
{
    // Cleared whatever the state, so that no art of an earlier surface remains behind a message.
    DropArtwork();
    outlines.Clear();
    // Outlines and art are built only for a usable state, outlines first. A failure in either
    // turns the state into kNoMemory.
    state = found == kUsable && !(BuildOutlines() && LoadMappedArt()) ? kNoMemory : found;
}

bool MappingWindow::BuildOutlines()
{
    // A copy, since the builders take the camera by a reference through which they could change
    // it.
    Camera camera = documentWindow.GetCamera();
    const bool isBuilt =
        sixFaceLayout ? outlines.BuildCross(*object, camera) : outlines.BuildSurface(*surface, *object, camera);
    if (!isBuilt)
        owner->NoMemoryAlert();
    return isBuilt;
}

bool MappingWindow::LoadMappedArt()
{
    const BusyCursorGuard busy;
    // For all but patch meshes this reads faceRects, so BuildOutlines must have run.
    const Point2D growth = GrowthOfArt();
    if (!LoadArt(surface->GetEffectiveArt(0)) || !ScaleStrokes(*artwork, *GetArtworkAttributes(), growth)) {
        owner->NoMemoryAlert();
        return false;
    }
    if (surface->IsPatchMesh()) {
        const Matrix4 placement = object->GetMatrix();
        // FollowFaces moves nothing when it answers false, so the common transform below then
        // starts from untouched art.
        surface->MapParamsToArt(artwork->children, surface->GetMapMode(), &placement);
    } else if (!sixFaceLayout || !outlines.FollowFaces(*object, *artwork)) {
        const Point2D offset = surface->GetMapOffset();
        Matrix4 toOutline;
        toOutline.Translate(offset.x, offset.y, 0);
        toOutline.Scale(growth.x, growth.y, 1);
        // The cross needs a further shift by the last face's height; a single surface needs none.
        toOutline.Translate(0, sixFaceLayout ? outlines.faceRects.back().y1 : 0, 0);
        artwork->Transform(toOutline, false);
    }
    // Brings the art around the origin, where the guides are. ApplyToDocument adds the same centre
    // again, so the two must stay opposites: with a centre of (50, 20), a point at (60, 20) is
    // shown at (10, 0).
    artwork->Translate(-outlines.centre, false);
    artwork->DropBounds();
    return true;
}

// How much larger the window shows it than it was drawn.
Point2D MappingWindow::GrowthOfArt() const
{
    if (surface->IsPatchMesh()) {
        const Matrix4 placement = object->GetMatrix();
        const MapMode mode = surface->GetMapMode();
        const Point2D now = surface->GetMapFrameRect(placement, mode).MaxCorner();
        // Without a record of where it was drawn, the present placement serves for both, and the
        // growth is 1. If the corner was (100, 100) and is now (200, 100), the growth is 2 by 1.
        const Point2D then =
            surface->GetMapFrameRect(surface->drawnAt ? *surface->drawnAt : placement, mode).MaxCorner();
        return {now.x / then.x, now.y / then.y};
    }
    // Against the scale that applying it would set: exactly 1 where nothing has grown, or the art would creep.
    const Point2D scale = surface->GetMapScale(), extent = surface->GetMapExtent();
    // The rectangles start at (0, 0), so the far corner is the size.
    const Point2D size = outlines.faceRects[0].MaxCorner();
    // With a scale of 0.02, an extent of 2 and a size of 100, both sides are 0.02 and the growth
    // is 1. At a size of 200 the divisor is 0.01 and the growth is 2. Multiplying out instead
    // could round to just beside 1.
    return {scale.x / (extent.x / size.x), scale.y / (extent.y / size.y)};
}

IntRect MappingWindow::ComputeWindowSize() const
{
    if (!outlines.guides)
        return kSizeWithoutOutlines;
    const IntRect shown = outlines.guides->GetBoundsInView(*viewMapping, false, nullptr);
    // Outlines 150 wide need 174 with the room around them and get the least side of 200; those
    // 300 wide get 324.
    return {0, 0, std::max(WidthOf(shown) + kRoomAround, kLeastViewSide),
            std::max(HeightOf(shown) + kRoomAround, kLeastViewSide)};
}

// No larger than the frame, never smaller than it was, and within the frame.
void MappingWindow::GrowToOutlines()
{
    const IntRect needed = ComputeWindowSize(), view = GetClientRect(), frame = owner->GetMDIClientRect();
    const IntRect now = GetWindowRect();
    // A side of 320 that lacks 200 in a frame of 450 becomes 450. When nothing is lacking, or the
    // window is already larger than the frame, it stays as it is.
    const auto grown = [](int32_t side, int32_t lacking, int32_t room) {
        return std::max(side, std::min(side + lacking, room));
    };
    const int32_t width = grown(WidthOf(now), WidthOf(needed) - WidthOf(view), WidthOf(frame));
    const int32_t height = grown(HeightOf(now), HeightOf(needed) - HeightOf(view), HeightOf(frame));
    if (width == WidthOf(now) && height == HeightOf(now))
        return;
    if (!SetRect(Moved({0, 0, width, height}, now.left, now.top)))
        return;
    // Whole within the frame: its Apply button is at the right.
    const PixelRect room = WindowRectOf(owner->mdiClient), grownRect = WindowRectOf(handle);
    // Relative to the frame's own corner. With the frame from 100 to 900, a window 500 wide at 600
    // is drawn back to 400, which is 300 within the frame. The outer limit of 0 wins if the window
    // is too large, so its top left corner stays in reach.
    MoveTo(std::max(std::min(grownRect.left, room.right - width) - room.left, 0),
           std::max(std::min(grownRect.top, room.bottom - height) - room.top, 0));
}

void MappingWindow::ShowAnew()
{
    ViewChangeNotice notice;
    viewHandlers->Notify(notice);
    FlushView();
}

// --- Applying

int MappingWindow::ApplyToDocument()
{
    // Text still being typed is finished first, so that it belongs to the art that is applied.
    if (!FinishTextEdit())
        return kFailOutOfMemory;
    // Nothing to apply counts as success, so ShowSurface and the bracket keys go on to the next
    // surface.
    if (!IsDirty())
        return 0;
    if (!object) {
        ErrorAlert(kErrorObjectGone);
        return kCommandRefused;
    }
    if (!CanChangeObject())
        return kCommandRefused;
    if (state == kNoMemory && BuildOutlines()) // there may have been none for them alone
        state = kUsable;
    // The states that show a message for a mismatch have no drawing to apply and don't hold up the
    // caller. Lack of memory does, or the changes would be lost.
    if (state != kUsable)
        return state == kNoMemory ? kFailOutOfMemory : 0;
    std::unique_ptr<ArtList> art;
    // An empty drawing leaves art null, and the command is still carried out with it.
    if (!artwork->children.IsEmpty()) {
        const BusyCursorGuard busy;
        art.reset(artwork->children.Clone());
        if (!art) {
            owner->NoMemoryAlert();
            return kFailOutOfMemory;
        }
        // Only the clone is moved back to the place of the surface's art; the drawing in the
        // window stays around the origin.
        art->TranslateSelected(outlines.centre, false);
    }
    Command* const map = NewCommand<MapArtworkCommand>(*GetScene(), *object, surface, std::move(art), sixFaceLayout,
                                                       outlines.faceRects, surface->GetMapMode());
    const int failure = map ? documentWindow.DoCommand(map) : kFailOutOfMemory;
    // After a failure the window still counts as changed, so applying can be tried again.
    if (!failure)
        ClearChanged();
    return failure;
}

// --- The user

void MappingWindow::OnActivate()
{
    // Only a window that stands for one surface selects it in the document. For the cross or
    // several surfaces that one pointer doesn't describe the selection, and an object that is gone
    // or in another scene can't be selected here.
    if (sixFaceLayout || state == kSeveralSurfaces || state == kNoMemory || !owner->IsListed(this) || !object ||
        object->GetScene() != GetScene())
        return ObjectWindow::OnActivate();
    ViewWindow::OnActivate();
    GetScene()->PostSelectCommands([this](Command* select) { documentWindow.DoCommand(select); }, surface);
}

void MappingWindow::ViewMouseDown(const EventRecord& event)
{
    if (state == kUsable)
        ObjectWindow::ViewMouseDown(event);
}

void MappingWindow::ViewKeyDown(const EventRecord& event)
{
    const auto key = static_cast<uint8_t>(event.message);
    // While text is being edited, brackets are ordinary characters.
    if (IsEditingText() || (key != '[' && key != ']')) {
        ObjectWindow::ViewKeyDown(event);
    } else if (ApplyToDocument() == 0) {
        // The changes must be applied by now, since Fill drops the drawing and loads the newly
        // selected surface.
        documentWindow.StepSurfaceSelection(key == '[');
        Fill();
    }
}

// It can't be undone.
void MappingWindow::ReverseSurface()
{
    if (surface->ReverseOrientation() != 0)
        return owner->NoMemoryAlert();
    // The surface was changed directly, so the document has to be told separately.
    documentWindow.DoCommand(NewCommand<DocumentChangeNotice>());
    if (!BuildOutlines())
        state = kNoMemory;
    ShowAnew();
    // The drawing itself is as before, but without this mark ApplyToDocument would return early
    // and not lay it onto the reversed surface.
    SetChanged();
}

bool MappingWindow::DoMenuCommand(int16_t id)
{
    // In help mode the command is only explained. It counts as handled all the same.
    if (id == kMenuReverseSurface && !owner->ExplainInHelpMode(kCommandTopicBase + id))
        ReverseSurface();
    return id == kMenuReverseSurface || id == kMenuSpareMapping || ObjectWindow::DoMenuCommand(id);
}

void MappingWindow::EnableMenuCommands(Menu& menu)
{
    ObjectWindow::EnableMenuCommands(menu);
    // The object is tested before the surface, which belongs to it and must not be read once it is
    // gone.
    menu.EnableItem(kMenuReverseSurface, state == kUsable && object && (surface->flags & kSurfaceDoubleSided));
    menu.EnableItem(kMenuExport, state == kUsable);
    // This only disables; in a usable window both items keep what the base class decided.
    if (state != kUsable)
        Enable(menu, {kMenuImport, kMenuPaste}, false);
}

// For that long the outlines are the lowest art.
Command* MappingWindow::Export()
{
    if (!FinishTextEdit())
        return nullptr;
    ArtGroup* const under = new ArtGroup;
    const std::unique_ptr<Art> owned(under);
    // The tests run in this order so that the drawing isn't touched unless the group has its
    // guides.
    if (!under || under->ReplaceChildren(outlines.guides.get()) || artwork->PrependChild(under)) {
        owner->NoMemoryAlert();
        return nullptr;
    }
    ObjectWindow::Export();
    // The group must be out of the drawing before owned deletes it at the end of the method.
    artwork->RemoveChild(nullptr, under);
    FlushView();
    return nullptr;
}

void MappingWindow::DrawContents(const IntRect& update, PaintRecord* paint)
{
    if (state == kUsable) {
        if (viewHandlers) // whichever viewer is active now
            viewHandlers->SetDrawFeedback([this] { outlines.Draw(*viewMapping); });
        return ObjectWindow::DrawContents(update, paint);
    }
    IntRect place = Enlarged(GetClientRect(), -kMessageInset);
    // In a client area 200 high the inset leaves 180, so the text starts 72 below the inset top,
    // at 82.
    place.top += HeightOf(place) * 2 / 5; // about the middle: the palettes lie at the top
    viewPort->SetExternalDC(paint);
    {
        const ScreenDrawing drawing(*viewPort);
        viewPort->EraseRect(GetClientRect());
        // The number of the state picks the string, so the values of State and the strings must
        // keep the same order.
        viewPort->DrawTextWrapped(place, LoadUIString(kStringsMappingStates, state).c_str(), kAlignCentre);
    }
    // Comes after the block, so that the ScreenDrawing has ended before its device context is
    // taken away.
    viewPort->ClearExternalDC();
}
