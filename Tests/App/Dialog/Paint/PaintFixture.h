/*
 * Sets up two boxes with the colour palette open and drives that palette by its item numbers. The
 * palette's handle is looked up at each call, while the paint of an object is read from the
 * attribute table of the document's scene.
 */
#pragma once

#include "App/Art/Paint/CCDict.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/WindowQueries.h"
#include "Resources/Dialogs/PaintItems.h"
#include "Tests/App/Views/Artwork/ObjectWindowFixture.h"

// A document with two boxes, and the colour palette.
class PaintFixture : public ObjectWindowFixture {
public:
    // The kinds count up from kPaintFirstKind, so each value doubles as the item number of its
    // button.
    enum KindButton { kNone = kPaintFirstKind, kWhite, kGray, kProcess, kCustom };

    void SetUp() override
    {
        ObjectWindowFixture::SetUp();
        app->ShowPalette(kColorPalette);
        app->ActivateWindow(nullptr);
        AddBox({-60, 0, 0});
        AddBox({60, 0, 0});
    }

    WindowHandle Palette() { return app->FindPalette(kColorPalette)->handle; }
    std::string Text(int item) { return TextOf(GetDlgItem(Palette(), item)); }
    bool Shows(int item) { return IsWindowVisible(GetDlgItem(Palette(), item)); }
    bool Offers(int item) { return IsWindowEnabled(GetDlgItem(Palette(), item)); }
    void Hit(int item) { ClickItem(Palette(), item); }
    void Enter(int field, const std::string& text) { FillIn(Palette(), field, text); }

    // Choosing the menu command hides the open palette, and choosing it again brings it back.
    // Index 0 clicks the left box, and other values the right one.
    void SelectOnly(int index)
    {
        Choose(kMenuColorPalette); // out of the way
        Click(OnScreen({index == 0 ? -110.0f : 110.0f, 20, 50}));
        Choose(kMenuColorPalette);
        app->ActivateWindow(nullptr);
    }

    const PaintAttribute& PaintOf(int index)
    {
        IntList indexes;
        Object(index).CollectAttrIndexes(indexes, false);
        return (*Doc().scene->attributeTable)[indexes[0]];
    }

    static PixelPoint RowOf(WindowHandle dialog, int list, int row)
    {
        constexpr int kRowHeight = 14;
        // Aims at the middle of a row counted from 0: row 2 gives 2 * 14 + 7 = 35.
        return PointIn(GetDlgItem(dialog, list), {40, row * kRowHeight + kRowHeight / 2});
    }
};
