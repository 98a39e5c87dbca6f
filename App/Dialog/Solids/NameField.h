#pragma once

#include <string>

class Dialog;
class Object3D;
class Scene3D;

// While that field has the focus, `name` takes its text. An empty one, or that of an object other than `named`, which
// may be null, is refused: the user is told, the field gets `name` back, and the answer is false.
bool AcceptNameField(Dialog& dialog, int item, Scene3D& scene, const Object3D* named, std::string& name);
