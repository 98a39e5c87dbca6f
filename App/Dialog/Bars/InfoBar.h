#pragma once

#include "App/Framework/Dialogs/Dialog.h"
#include "App/Geometry/Vector3.h"

// The strip along the bottom of the frame: the name of the tool, and the numbers of what is being dragged. In the
// window of an object, which is flat, the third number is left out.
class InfoBar final : public Dialog {
public:
    static InfoBar* Find(); // null when the frame has none

    explicit InfoBar(Application* owner) : Dialog(owner, false) {}

    void ShowPosition(const Vector3& points);
    void ShowSize(const Vector3& points);
    void ShowScale(const Vector3& factors);
    void ShowAngles(const Vector3& degrees); // about x, y and z; the last is the one of flat artwork
    void SetToolName(int32_t tool);          // or Application::kCurrentToolName

    uint16_t GetResourceId() const override;
    int PaletteIndex() const override;
    void Paint(const IntRect& update, PaintRecord& paint) override;
    bool TakeFocus() override { return false; }

private:
    bool ShowsDepth() const;
    std::string FormatFields(int firstFormat, const Vector3& values) const;
    void ShowLengths(int firstFormat, const Vector3& points);
    void ShowText(int item, const std::string& text);
};
