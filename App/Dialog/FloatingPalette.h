#pragma once

#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Dialogs/Dialog.h"

#include <vector>

#pragma GCC diagnostic ignored "-Woverloaded-virtual" // most palettes have a static Show too, for their menu items

// A palette that an item of the menus shows and hides. Of each class there is one, made when it is first asked for and
// kept to the end of the run; the class names its place among the application's palettes as `kIndex`.
class FloatingPalette : public Dialog {
public:
    uint16_t GetResourceId() const final { return templateId; }
    int PaletteIndex() const final { return index; }
    void Show() override; // where it was left, and at first beside the others
    bool Help() final;
    virtual bool WasOpen() const { return IsVisible(); } // so that it opens in the next run
    virtual bool IsLeaving() const { return false; }     // the current window has no use for it

protected:
    FloatingPalette(Application* owner, uint16_t templateId, PaletteNumber index, int16_t menuCommand);

    template<class Kind>
    static Kind* Find() // null while it was never shown
    {
        return static_cast<Kind*>(application->FindPalette(Kind::kIndex));
    }

    template<class Kind>
    static Kind* FindShown()
    {
        Kind* const palette = Find<Kind>();
        return palette && palette->IsVisible() ? palette : nullptr;
    }

    template<class Kind>
    static Kind* Obtain(Application* owner) // null after a failure, of which the user has been told
    {
        if (!Find<Kind>())
            RunDialog(new Kind(owner));
        return Find<Kind>();
    }

    template<class Kind>
    static void Toggle(Application* owner)
    {
        if (FloatingPalette* const palette = Obtain<Kind>(owner))
            palette->IsVisible() ? palette->Hide() : palette->Open();
    }

    virtual void Open() = 0; // catches up with the current window, and shows itself
    void FocusFirstField();  // by its number, so that the user can type at once

private:
    bool IsPlacedByUser() const;
    bool CoversOthers() const;
    std::vector<const Window*> Others(bool onlyShown) const;
    void FindPlace();

    const uint16_t templateId;
    const PaletteNumber index;
    const int16_t menuCommand;
    IntPoint foundPlace; // in this run; (0, 0): none yet
};
