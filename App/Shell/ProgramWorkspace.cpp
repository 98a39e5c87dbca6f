/*
 * Carries out what scene and art code asks of the palettes and the open windows. The methods keep
 * nothing themselves: they turn to static functions of the palettes, to the preferences, or to the
 * application's windows, which they narrow down by kind, document or object. Notices about applied
 * art go through TellWindowsOf, which builds on ForObjectWindows and adds the test whether a
 * window applies to the target.
 */
#include "App/Shell/ProgramWorkspace.h"

#include "App/Art/Artwork.h"
#include "App/Commands/Paint/AppendedAttributes.h"
#include "App/Dialog/Camera/ViewRotatePalette.h"
#include "App/Dialog/Lighting/LightPalette.h"
#include "App/Dialog/Objects/ObjectsPalette.h"
#include "App/Dialog/Paint/ColorPalette.h"
#include "App/Dialog/Transform/TransformPalette.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "App/Scene/Objects/Scene3D.h"
#include "App/Views/Artwork/ObjectWindow.h"

#include <algorithm>

static void ForObjectWindows(const std::function<void(ObjectWindow&)>& visit)
{
    application->ForAllWindows([&visit](Window& window) {
        // Windows of other kinds give null here and are passed over, so visitors can rely on an
        // object window.
        if (ObjectWindow* const view = AsObjectWindow(&window))
            visit(*view);
    });
}

int32_t ProgramWorkspace::GetUndoLevels()
{
    return preferences.undoLevels;
}

void ProgramWorkspace::RefreshPalette(FollowingPalette palette)
{
    // A value without a branch of its own is silently ignored, so a new kind of palette needs one
    // here.
    if (palette == FollowingPalette::kColor)
        ColorPalette::Refresh();
    else if (palette == FollowingPalette::kLight)
        LightPalette::Refresh();
    else if (palette == FollowingPalette::kObjects)
        ObjectsPalette::Refresh();
    else if (palette == FollowingPalette::kTransform)
        TransformPalette::Refresh();
    else if (palette == FollowingPalette::kViewRotate)
        ViewRotatePalette::Refresh();
}

PaintAttribute* ProgramWorkspace::GetPaletteMaterial()
{
    return ColorPalette::GetMaterial();
}

// The slot goes unused: the palette is told that its material changed, not which color of it.
void ProgramWorkspace::PaletteColorChanged(ColorSlot)
{
    ColorPalette::MaterialChanged();
}

void ProgramWorkspace::RefreshPaintedViews(DocumentWindow* document)
{
    for (Window* const window : application->windows)
        if (ViewWindow* const view = AsViewWindow(window); view && view->GetDocument() == document)
            view->FlushView();
}

void ProgramWorkspace::CloseObjectWindows(Object3D& object)
{
    application->CloseObjectWindows(&object);
}

void ProgramWorkspace::RetargetObjectWindows(DocumentWindow*, Object3D& from, Object3D& to)
{
    // Each round searches afresh, so Retarget has to take the window off `from`; the loop ends
    // when no window is left on it.
    while (ViewWindow* const window = application->FindObjectWindow(&from, Application::kAnyWindowType))
        AsObjectWindow(window)->Retarget(to);
}

void ProgramWorkspace::ReturnToObjectWindows(Object3D& object)
{
    ForObjectWindows([&object](ObjectWindow& window) {
        // Each window that lost its object is offered this one and then its parts, until
        // TakeBackObject accepts one. Stopping ends the search for that window only; the next
        // window begins again at the top.
        if (window.HasLostObject())
            object.Visit([&](Object3D& back) { return window.TakeBackObject(back) ? kVisitStop : kVisitParts; });
    });
}

static void TellWindowsOf(const BaseObject& target, const std::function<void(ObjectWindow&)>& tell)
{
    ForObjectWindows([&](ObjectWindow& window) {
        if (window.AppliesTo(target))
            tell(window);
    });
}

void ProgramWorkspace::AppliedArtUndone(const BaseObject& target)
{
    // The method itself serves as the callback: std::function calls it on the window that it is
    // given.
    TellWindowsOf(target, &ObjectWindow::AppliedArtUndone);
}

void ProgramWorkspace::AppliedArtRedone(const BaseObject& target)
{
    TellWindowsOf(target, &ObjectWindow::AppliedArtRedone);
}

void ProgramWorkspace::AppliedArtRepainted(const BaseObject& target, const NewPaint& newPaint)
{
    // This notice also needs the paint, so a lambda binds it to the call.
    TellWindowsOf(target, [&newPaint](ObjectWindow& window) { window.AppliedArtRepainted(newPaint); });
}

bool ProgramWorkspace::ShowsAttributesFrom(const PaintAttributeTable& table, int32_t first)
{
    // True as soon as one open view edits a scene or an artwork that uses attributes of this table
    // from `first` on. Tables are compared by address, so an equal copy doesn't count.
    return std::ranges::any_of(application->windows, [&](Window* window) {
        ViewWindow* const view = AsViewWindow(window);
        if (!view)
            return false;
        // A view with an edited scene is decided by that scene alone; the artwork is considered
        // only when there is none.
        if (const Scene3D* const scene = view->GetEditedScene())
            return scene->attributeTable.get() == &table && UsesAttributesFrom(*scene, first);
        const Artwork* const artwork = view->GetEditedArtwork();
        return artwork && view->GetArtworkAttributes() == &table && UsesAttributesFrom(*artwork, first);
    });
}

bool ProgramWorkspace::HasObjectWindowNamed(const char* name)
{
    // Searches only the windows of the current document, so the same name in another document
    // doesn't count.
    return application->ForEachWindow(application->CurrentDocument(),
                                      [name](ViewWindow& view) { return view.ObjectName() == name; });
}

void ProgramWorkspace::CloseWindowsOfObjectsIn(GGroup& group)
{
    application->CloseObjectWindows(&group);
}

int ProgramWorkspace::CollectWindowArt(DocumentWindow& document, PtrList<Art>& artworks)
{
    return application->ForEachWindow(&document, [&artworks](ViewWindow& view) {
        // A view without artwork adds nothing and answers 0; otherwise the answer is that of
        // Append.
        return view.GetArtwork() ? artworks.Append(view.GetArtwork()) : 0;
    });
}
