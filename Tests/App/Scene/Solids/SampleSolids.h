#pragma once

#include "App/Art/Art.h"
#include "App/Scene/Objects/GObject.h"

#include <initializer_list>
#include <memory>
#include <string>

// Solids for tests, with attribute 0. What these make is the caller's; see also Primitives.h.
GObject* NewBox(const Vector3& center = {}, const Vector3& size = {100, 100, 100});
GObject* NewSphere(const Vector3& center = {}, float radius = 50);
GObject* NewCone(const Vector3& center = {}, float radius = 50, float height = 100);
GObject* NewCylinder(const Vector3& center = {}, float radius = 50, float height = 100);
GObject* NewTorus(const Vector3& center = {}, float radius = 60, float tubeRadius = 20); // around the y axis
GObject* NewBottle(const Vector3& center = {});                                          // 80 wide and 200 high

// 'A', 'B', 'C', 'L' or 'O': 100 high, 80 wide at most, from (0, 0). Strokes are at least 14 thick.
std::unique_ptr<Art> NewLetter(char letter);
// From z = 0 to z = 30. The bevel cuts 4 into the letter, as a chamfer or as a quarter of a circle.
GObject* NewExtrudedLetter(char letter);
GObject* NewBevelledLetter(char letter, bool round = false);

// A path, or a compound of several; see TextContour.
std::unique_ptr<Art> NewOutline(std::initializer_list<std::string> contours);
std::string CircleText(float x, float y, float radius, bool clockwise = true);
