#pragma once

class GfxPort;
class Path2D;

// Adds the contour's outline to the port's path, as a contour of its own.
void EmitPathToPort(const Path2D& contour, GfxPort& port);
// Adds what lies within that distance of the sides of a polygon, but for those left out of its stroke.
void EmitMarginToPort(const Path2D& contour, float distance, GfxPort& port);

// Strokes the contour but for the segments left out of its stroke, each run between them by itself. Without any, the
// start of a closed contour is a corner like the others. Answers kPainted when the port reports a stroke, else 0.
int EmitStrokedRuns(const Path2D& contour, GfxPort& port);
