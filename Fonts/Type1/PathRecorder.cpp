/*
 * Turns the relative steps of a charstring into the absolute steps and points of a GlyphDesign. A
 * contour is opened only when something is drawn, so moves alone leave no trace. Readers must take
 * as many points as each step puts down: one for a move or line, three for a curve, eight for a
 * flex and none for a close.
 */
#include "Fonts/Type1/PathRecorder.h"

#include "Fonts/FontTrap.h"

#include <utility>

PathRecorder::PathRecorder(GlyphDesign& design) : design(design)
{
    design.steps.clear();
    design.points.clear();
}

void PathRecorder::Move(double dx, double dy)
{
    // Moves in a flex only lead the pen to its points, and must not end the contour.
    if (!isInFlex)
        Close();
    Advance(dx, dy);
}

void PathRecorder::Line(double dx, double dy)
{
    Begin(GlyphDesign::kLine);
    design.points.push_back(Advance(dx, dy));
}

void PathRecorder::Curve(double dx1, double dy1, double dx2, double dy2, double dx3, double dy3)
{
    // Before any Advance, since Open records the pen as the contour's start.
    Begin(GlyphDesign::kCurve);
    design.points.push_back(Advance(dx1, dy1));
    design.points.push_back(Advance(dx2, dy2));
    design.points.push_back(Advance(dx3, dy3));
}

void PathRecorder::Close()
{
    if (std::exchange(isOpen, false))
        design.steps.push_back(GlyphDesign::kClose);
}

void PathRecorder::BeginFlex()
{
    Open();
    isInFlex = true;
    flexPoints = 0;
}

void PathRecorder::AddFlexPoint()
{
    if (flexPoints == flex.size())
        RaiseFontError();
    if (isInFlex)
        flex[flexPoints++] = pen;
}

void PathRecorder::EndFlex(double threshold)
{
    if (!std::exchange(isInFlex, false) || std::exchange(flexPoints, 0) != flex.size())
        RaiseFontError();
    Begin(GlyphDesign::kFlex);
    design.points.insert(design.points.end(), flex.begin(), flex.end());
    // The threshold travels as the x of an eighth point.
    design.points.push_back({FixedFromDouble(threshold), 0});
}

void PathRecorder::Open()
{
    if (!std::exchange(isOpen, true)) {
        design.steps.push_back(GlyphDesign::kMove);
        design.points.push_back(pen);
    }
}

void PathRecorder::Begin(GlyphDesign::Step step)
{
    Open();
    design.steps.push_back(step);
}
