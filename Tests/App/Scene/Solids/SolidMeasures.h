#pragma once

#include "App/Scene/Objects/GObject.h"

#include <gtest/gtest.h>

// Whether the surfaces leave no gap, are single-sided and face outward, and enclose that volume.
testing::AssertionResult Encloses(const GObject* solid, double volume, double tolerance = 0.001);

// A letter for each surface: m for a mesh, p for a polygon, r for a region, C for a cap.
std::string SurfaceKinds(const GObject& solid);

// Elements of solids and of art in use, for tests that look for leaks.
unsigned CountSolidObjects();
