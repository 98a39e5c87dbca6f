/*
 * Implements the STATIC control, which shows a text or, for the types SS_ICON and SS_BITMAP, a
 * picture. A picture is named by a number in the control's text, so FindPicture runs at creation
 * and at each change of text, and also resizes the control. Paint then draws what was found, or
 * leaves texts to PaintText. The control takes no mouse input.
 */
#include "Platform/Gdi/DeviceContexts.h"
#include "Platform/Gdi/Drawing.h"
#include "Platform/Gdi/Pictures/Bitmaps.h"
#include "Platform/Gdi/Surface.h"
#include "Platform/Gdi/Text/TextDrawing.h"
#include "Platform/Kernel/Modules/ModuleRecord.h"
#include "Platform/Kernel/Modules/Resources.h"
#include "Platform/User/Controls/ControlBase.h"
#include "Platform/User/Input/MessageLoop.h"

#include <cstdlib>

namespace {

class Static : public ControlBase {
public:
    using ControlBase::ControlBase;
    LRESULT Take(uint32_t message, WPARAM wParam, LPARAM lParam) override;

private:
    // The type is a number in the low bits of the style, not a set of flags, so it is compared as
    // a whole.
    uint32_t Type() const { return Style() & SS_TYPEMASK; }
    bool IsPicture() const { return Type() == SS_ICON || Type() == SS_BITMAP; }
    void FindPicture();
    void Paint(DeviceContext dc, const PixelRect& area) override;
    void PaintText(DeviceContext dc, PixelRect area) const;

    // Not freed here, as icons from LoadIconA are shared; the bitmap belongs to the control.
    IconHandle icon = nullptr;
    std::shared_ptr<GdiObject> bitmap;
};

LRESULT Static::Take(uint32_t message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case WM_GETDLGCODE:
        return DLGC_STATIC;
    case WM_NCHITTEST:
        // Passes the mouse on to the window beneath, usually the parent.
        return HTTRANSPARENT;
    case WM_ERASEBKGND:
        return Type() < SS_ICON || Type() == SS_LEFTNOWORDWRAP; // texts cover all; the others show what is below them
    case WM_CREATE:
    case WM_SETTEXT: {
        // The base goes first, because FindPicture reads the text that it stores.
        const LRESULT result = ControlBase::Take(message, wParam, lParam);
        if (IsPicture())
            FindPicture();
        return result;
    }
    }
    return ControlBase::Take(message, wParam, lParam);
}

static ModuleHandle ModuleWithPicture(NameOrNumber type, int number)
{
    // The first module that has the resource wins, so the order of loading decides between equal
    // numbers.
    for (const ModuleHandle module : LoadedModules()) {
        if (FindResourceA(module, number, type))
            return module;
    }
    return nullptr;
}

// The text is the number of an icon or bitmap among the resources that are loaded, or of one of the system's icons. The
// control becomes as large as its picture.
void Static::FindPicture()
{
    // A text that does not start with a number gives 0.
    const int number = std::atoi(Text().c_str());
    const ModuleHandle resources = ModuleWithPicture(Type() == SS_ICON ? RT_ICON : RT_BITMAP, number);
    PixelSize size;
    // Both are dropped before the search, so that a failed one does not leave the old picture.
    icon = nullptr;
    bitmap.reset();
    if (Type() == SS_ICON) {
        icon = resources ? LoadIconA(resources, number) : nullptr;
        icon = icon ? icon : LoadIconA(nullptr, number);
        size = icon ? PictureOf(icon).size : PixelSize{};
    } else if (const BitmapHandle loaded = resources ? LoadBitmapA(resources, number) : nullptr) {
        // The deleter frees the bitmap when another replaces it or the control ends.
        bitmap.reset(loaded, DeleteObject);
        BitmapDescription description;
        GetObjectA(loaded, &description);
        size = {description.width, description.height};
    }
    // With nothing found the control keeps its size.
    if (size.width)
        SetWindowPos(window, nullptr, 0, 0, size.width, size.height, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
}

void Static::Paint(DeviceContext dc, const PixelRect& area)
{
    if (!IsPicture())
        return PaintText(dc, area);
    if (icon)
        DrawIcon(dc, 0, 0, icon);
    if (bitmap) {
        const DeviceContext source = CreateCompatibleDC(dc);
        const GdiHandle before = SelectObject(source, bitmap.get());
        BitBlt(dc, 0, 0, area.Width(), area.Height(), source, 0, 0, SRCCOPY);
        // The bitmap must leave the temporary context before that is deleted.
        SelectObject(source, before);
        DeleteDC(source);
    }
}

void Static::PaintText(DeviceContext dc, PixelRect area) const
{
    FillRect(dc, &area, AskForBackground(dc, WM_CTLCOLORSTATIC, COLOR_BTNFACE));
    const uint32_t type = Type();
    // Types not named here wrap at words and, unless centered or right-aligned, start at the left.
    const uint32_t lines = type == SS_SIMPLE           ? DT_SINGLELINE
                           : type == SS_LEFTNOWORDWRAP ? DT_EXPANDTABS
                                                       : DT_WORDBREAK | DT_EXPANDTABS;
    const uint32_t side = type == SS_CENTER ? DT_CENTER : type == SS_RIGHT ? DT_RIGHT : DT_LEFT;
    // Without SS_NOPREFIX an ampersand is not shown but underlines the letter after it.
    DrawTextA(dc, Text().c_str(), -1, &area, lines | side | (Style() & SS_NOPREFIX ? DT_NOPREFIX : 0));
}

} // namespace

void RegisterStaticClass()
{
    RegisterControlClass<Static>("STATIC");
}
