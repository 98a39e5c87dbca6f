/*
 * Gives generic code read access to an object's children, treating a scene as a group.
 */
#pragma once

#include "App/Art/FreeObjects.h"
#include "App/Scene/Objects/GGroup.h"

inline const PtrList<Object3D>* MembersOf(const Object3D& object) // null for a leaf
{
    const int type = object.GetType();
    return type == kTypeScene3D || type == kTypeGGroup ? &static_cast<const GGroup&>(object).children : nullptr;
}
