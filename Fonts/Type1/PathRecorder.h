#pragma once

#include "Fonts/Type1/GlyphDesign.h"

// Takes down the path of a charstring, whose steps are relative.
class PathRecorder {
public:
    explicit PathRecorder(GlyphDesign& design);

    void Move(double dx, double dy);
    void Line(double dx, double dy);
    void Curve(double dx1, double dy1, double dx2, double dy2, double dx3, double dy3);
    void Close();

    // Within a flex, moves lead to its seven points. Any other number of them raises.
    void BeginFlex();
    void AddFlexPoint();
    void EndFlex(double threshold);

    PVXPoint pen = {};

private:
    PVXPoint Advance(double dx, double dy) { return pen = {pen.x + FixedFromDouble(dx), pen.y + FixedFromDouble(dy)}; }
    void Open();
    void Begin(GlyphDesign::Step step);

    GlyphDesign& design;
    bool isOpen = false, isInFlex = false;
    std::array<PVXPoint, 7> flex;
    size_t flexPoints = 0;
};
