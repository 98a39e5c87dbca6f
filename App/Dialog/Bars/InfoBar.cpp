#include "App/Dialog/Bars/InfoBar.h"

#include "App/Dialog/BarEdges.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Application/Units.h"
#include "App/Framework/Services/Keyboard.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "Resources/Dialogs/BarsItems.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

#include <algorithm>
#include <cstdio>

constexpr float kPercent = 100;
constexpr int kToolStateOffset = 2; // from a window's answer of -1 or 0 to the text that explains it

static std::string FormatField(int format, float value)
{
    char field[64];
    std::snprintf(field, sizeof field, LoadUIString(kStringsReadouts, format).c_str(), static_cast<double>(value));
    std::string text = field;
    std::ranges::replace(text, '.', DecimalSeparator);
    return text + "    ";
}

InfoBar* InfoBar::Find()
{
    Window* const bar = application->infoBar;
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

bool InfoBar::ShowsDepth() const
{
    return owner->currentWindow && owner->currentWindow->GetResourceId() == kDocumentWindowId;
}

std::string InfoBar::FormatFields(int firstFormat, const Vector3& values) const
{
    return FormatField(firstFormat, values.x) + FormatField(firstFormat + 1, values.y) +
           (ShowsDepth() ? FormatField(firstFormat + 2, values.z) : "");
}

// At once, since a drag keeps the message loop waiting.
void InfoBar::ShowText(int item, const std::string& text)
{
    DialogItem* const label = GetItem(item);
    if (!label || label->GetText() == text)
        return;
    label->SetText(text);
    UpdateWindow(label->window);
}

void InfoBar::ShowLengths(int firstFormat, const Vector3& points)
{
    const auto factor = static_cast<float>(UnitFactor(1, kUnitPoints, preferences.unit));
    ShowText(kInfoBarReadout, FormatFields(firstFormat, points * factor) + "(" + preferences.GetUnitName() + ")");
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
    ShowText(kInfoBarReadout, FormatFields(kReadoutScale, factors * kPercent));
}

void InfoBar::ShowAngles(const Vector3& degrees)
{
    ShowText(kInfoBarReadout,
             ShowsDepth() ? FormatFields(kReadoutAngles, degrees) : FormatField(kReadoutAngle, degrees.z));
}

void InfoBar::SetToolName(int32_t tool)
{
    ViewWindow* const window = AsViewWindow(owner->currentWindow);
    if (!window)
        return ShowText(kInfoBarTool, "");
    const int32_t name = window->CanUseTool(tool == Application::kCurrentToolName ? CurrentTool : tool);
    ShowText(kInfoBarTool, name > 0 ? LoadUIString(kStringsToolNames, name)
                                    : LoadUIString(kStringsToolStates, name + kToolStateOffset));
}

void InfoBar::Paint(const IntRect&, PaintRecord& paint)
{
    PaintBarEdges(paint.dc, GetClientRect());
}
