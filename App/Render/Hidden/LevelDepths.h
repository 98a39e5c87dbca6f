#pragma once

class Camera;

// By how much two depths on the page may differ around the given one and still seem to be one: what rounding and the
// user's eye make of a fiftieth of a point. Far from the eye, as through a narrow lens, that is less on the page.
double LevelGapAt(const Camera& camera, double depth);
