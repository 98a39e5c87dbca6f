#pragma once

#include <array>

class Camera;
class Dialog;
class DocumentWindow;

// The four angles by which the user sets a camera, in degrees. A lens of 0 is the parallel projection.
enum CameraValue { kLens, kAzimuth, kElevation, kRoll, kCameraValueCount };
using CameraValues = std::array<float, kCameraValueCount>;

constexpr CameraValues kLeastCameraValues = {0, -180, -90, -180}, kMostCameraValues = {160, 180, 90, 180};

CameraValues ValuesOf(const Camera& camera);
void ApplyToDocument(DocumentWindow& document, const CameraValues& values); // as a change of it, if they are new

float WithinRange(float angle, int value);
// A field outside the range of its value gets the limit and the focus, and the user is told.
bool CheckCameraField(Dialog& dialog, int field, int value);
