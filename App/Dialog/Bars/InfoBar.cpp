/*
 * Turns the values of a drag into short labelled fields and paints them, with the name of a tool,
 * in a bar of the frame. Each Show call formats its vector, and ShowReadout stores the strings and
 * repaints if they differ from the last ones. DrawReadout works from the stored strings alone, so
 * numbers and unit are fixed when a value arrives, not when it is painted. The widths that drawing
 * needs are measured in OnCreate, before the painter is installed.
 */
#include "App/Dialog/Bars/InfoBar.h"

#include "App/Dialog/Items/BarEdges.h"
#include "App/Dialog/Items/DialogFont.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Application/Units.h"
#include "App/Framework/Controls/StaticControl.h"
#include "App/Framework/Services/Keyboard.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "Platform/Gdi/Gdi.h"
#include "Platform/User/User.h"
#include "Resources/Dialogs/BarsItems.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

#include <algorithm>
#include <cstdio>

constexpr float kPercent = 100;
constexpr int32_t kLabelLength = 2, kFieldGap = 3; // characters
constexpr int32_t kReadoutMargin = 4;              // pixels
// An answer of -1 leads to text 1 and 0 to text 2; answers above 0 are names of tools and are not
// shifted.
constexpr int kToolStateOffset = 2;                // from a window's answer of -1 or 0 to the text that explains it

static std::string FormatField(int format, float value)
{
    char field[64];
    std::snprintf(field, sizeof field, LoadUIString(kStringsReadouts, format).c_str(), static_cast<double>(value));
    std::string text = field;
    // With two decimals -0.001 prints as "-0.00", which has no digit above 0, so a blank replaces
    // the sign and the length stays. The whole text is searched, so a label with such a digit
    // would defeat the test.
    if (text.find_first_of("123456789") == text.npos) // what is shown as zero has no sign
        std::ranges::replace(text, '-', ' ');
    std::ranges::replace(text, '.', DecimalSeparator);
    return text;
}

InfoBar* InfoBar::Find()
{
    Window* const bar = application->infoBar;
    // The frame's bar may be of another kind, so the id is checked before the cast.
    return bar && bar->GetResourceId() == kTemplateInfoBar ? static_cast<InfoBar*>(bar) : nullptr;
}

uint16_t InfoBar::GetResourceId() const
{
    return kTemplateInfoBar;
}

int InfoBar::PaletteIndex() const
{
    return kInfoBarPalette;
}

bool InfoBar::OnCreate()
{
    digitWidth = DialogTextWidth("5");
    minusShift = digitWidth - DialogTextWidth("-");
    ItemAs<StaticControl>(kInfoBarReadout).painter = [this](DeviceContext dc, const PixelRect& readoutRect) {
        DrawReadout(dc, readoutRect);
    };
    return true;
}

// --- What is shown

bool InfoBar::ShowsDepth() const
{
    return owner->currentWindow && owner->currentWindow->GetResourceId() == kDocumentWindowId;
}

// The formats for x, y and z must have consecutive numbers from firstFormat on.
std::vector<std::string> InfoBar::FormatFields(int firstFormat, const Vector3& values) const
{
    std::vector<std::string> fields = {FormatField(firstFormat, values.x), FormatField(firstFormat + 1, values.y)};
    if (ShowsDepth())
        fields.push_back(FormatField(firstFormat + 2, values.z));
    return fields;
}

// At once, since a drag keeps the message loop waiting.
void InfoBar::ShowReadout(Readout next)
{
    // The unit is compared too, so a new unit with equal numbers is still drawn.
    if (next == readout)
        return;
    readout = std::move(next);
    InvalidateItem(kInfoBarReadout);
    UpdateWindow(GetItem(kInfoBarReadout)->window);
}

void InfoBar::ShowLengths(int firstFormat, const Vector3& points)
{
    const auto factor = static_cast<float>(UnitFactor(1, kUnitPoints, preferences.unit));
    ShowReadout({FormatFields(firstFormat, points * factor), "(" + preferences.GetUnitName() + ")"});
}

void InfoBar::ShowPosition(const Vector3& points)
{
    ShowLengths(kReadoutPosition, points);
}

void InfoBar::ShowSize(const Vector3& points)
{
    ShowLengths(kReadoutSize, points);
}

void InfoBar::ShowScale(const Vector3& factors)
{
    ShowReadout({FormatFields(kReadoutScale, factors * kPercent)});
}

void InfoBar::ShowAngles(const Vector3& degrees)
{
    // A flat window shows z alone, in a format of its own, where FormatFields would give x and y.
    ShowReadout(
        {ShowsDepth() ? FormatFields(kReadoutAngles, degrees) : std::vector{FormatField(kReadoutAngle, degrees.z)}});
}

static std::string NameOfTool(ViewWindow& window, int32_t tool)
{
    const int32_t name = window.CanUseTool(tool == Application::kCurrentToolName ? CurrentTool : tool);
    return name > 0 ? LoadUIString(kStringsToolNames, name) : LoadUIString(kStringsToolStates, name + kToolStateOffset);
}

void InfoBar::SetToolName(int32_t tool)
{
    ViewWindow* const window = AsViewWindow(owner->currentWindow);
    const std::string name = window ? NameOfTool(*window, tool) : "";
    // Comparing first saves a repaint when the same name is set again.
    if (DialogItem* const label = GetItem(kInfoBarTool); label && label->GetText() != name) {
        label->SetText(name);
        UpdateWindow(label->window);
    }
}

// --- Drawing

void InfoBar::Paint(const IntRect&, PaintRecord& paint)
{
    PaintBottomBarEdges(paint.dc, GetClientRect());
}

void InfoBar::DrawReadout(DeviceContext dc, const PixelRect& readoutRect) const
{
    FillRect(dc, &readoutRect, GetSysColorBrush(COLOR_BTNFACE));
    UseDialogFont(dc);
    PixelPoint at = {readoutRect.left + kReadoutMargin,
                     readoutRect.top + (readoutRect.Height() - DialogFontMetrics().height) / 2};
    for (const std::string& field : readout.fields)
        at.x = DrawField(dc, field, at);
    DrawTextAt(dc, readout.unit, at);
}

// Blanks and the minus sign get the width of a digit, so that nothing moves sideways while the numbers change.
int32_t InfoBar::DrawField(DeviceContext dc, std::string_view field, PixelPoint at) const
{
    const std::string_view label = field.substr(0, kLabelLength);
    // The label ends where the number begins: with digits 6 pixels wide, a label of 9 pixels ends
    // at 12 and so starts at 3.
    int32_t x = at.x + kLabelLength * digitWidth;
    DrawTextAt(dc, label, {x - DialogTextWidth(label), at.y});

    for (const char& character : field.substr(label.size())) {
        const std::string_view one(&character, 1);
        // With digits of 6 pixels and a minus of 4, minusShift is 2: the sign is drawn 2 pixels
        // further right, x then grows by its own 4, and the next character starts 6 pixels on, as
        // after a digit.
        if (character == '-')
            x += minusShift;
        DrawTextAt(dc, one, {x, at.y});
        x += character == ' ' ? digitWidth : DialogTextWidth(one);
    }
    return x + kFieldGap * digitWidth;
}
