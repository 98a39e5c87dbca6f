#pragma once

#include "App/Geometry/View/CameraMapping.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Objects/Scene3D.h"
#include "App/Scene/Surfaces/Polygon3D.h"
#include "App/Scene/Surfaces/Region3D.h"

#include <initializer_list>
#include <memory>
#include <string>

// Scenes for tests. What these make is the caller's; what they are given is theirs.

Polygon3D* NewPolygon(std::initializer_list<Vector3> vertices);
Region3D* NewRegion(const char* outline, const char* hole = nullptr); // see TextContour; in the plane z = 0
GObject* NewSolid(const char* name, std::initializer_list<Surface3D*> surfaces);
// Six single-sided polygons whose normals point outward: those at the least and the greatest z, then x, then y.
GObject* NewCube(const char* name, const Vector3& center = {}, float edge = 100);
ArtGObject* NewPlacedArt(const char* name, std::initializer_list<Art*> art);
GGroup* NewGroup3D(const char* name, std::initializer_list<Object3D*> children);
// With its table of attributes, and without a light.
std::unique_ptr<Scene3D> NewScene(std::initializer_list<Object3D*> children = {});

ArtList* NewArtList(std::initializer_list<Art*> art);

// Adds the objects that the names, with blanks between them, stand for to the selection; then locks or hides them.
void SelectNamed(GGroup& root, const std::string& names);
void FlagNamed(GGroup& root, const std::string& names, uint32_t bit);

// A tree as text: each object's name, and a group's children in brackets. Behind it stand * for selected, + for
// partly selected, L for locked and H for hidden: "(a* g(b cL))+".
std::string DescribeScene(const Object3D& object);

// Looks along z in parallel, with one pixel for each unit and the origin in the middle of a page of 512 by 512.
// The port may be null.
CameraMapping FrontView(DrawingPortBase* port);
constexpr float kFrontViewMiddle = 256;

// Objects, flat surfaces, paths in space and art in use, for tests that look for leaks.
unsigned CountSceneObjects();
