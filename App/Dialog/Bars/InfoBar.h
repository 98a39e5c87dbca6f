#pragma once

#include "App/Framework/Dialogs/Dialog.h"
#include "App/Geometry/Vector3.h"
#include "Platform/Gdi/DeviceContexts.h"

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
    bool OnCreate() override;
    void Paint(const IntRect& update, PaintRecord& paint) override;
    bool TakeFocus() override { return false; }

private:
    struct Readout {
        bool operator==(const Readout&) const = default;

        std::vector<std::string> fields; // each a label of two characters, and a number that is padded with blanks
        std::string unit = {};
    };

    bool ShowsDepth() const;
    std::vector<std::string> FormatFields(int firstFormat, const Vector3& values) const;
    void ShowLengths(int firstFormat, const Vector3& points);
    void ShowReadout(Readout next);
    void DrawReadout(DeviceContext dc, const PixelRect& readoutRect) const;
    int32_t DrawField(DeviceContext dc, std::string_view field, PixelPoint at) const; // answers where the next begins

    Readout readout;
    int32_t digitWidth = 0; // pixels
    int32_t minusShift = 0; // what a minus sign lacks of that
};
