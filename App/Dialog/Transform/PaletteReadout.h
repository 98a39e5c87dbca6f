#pragma once

#include "App/Views/Feedback/DragReadout.h"

// Shows the numbers of drags in the move, scale and rotate palettes and in the info bar.
class PaletteReadout final : public DragReadout {
public:
    void ShowCentre(const Vector3& centre) override;
    void ShowPosition(const Vector3& position) override;
    void ShowSize(const Vector3& size) override;
    void ShowScale(const Vector3& factors, bool uniform) override;
    void ShowAngles(double aboutZ, double aboutY, double aboutX) override;
    void UseDropOffsets() override;
    void EndDropOffsets() override;
};
