#pragma once

#include "App/Geometry/Matrix4.h"
#include "App/Geometry/Rect2D.h"
#include "App/System/Allocation.h"

class ArtGroup;

// A tile of artwork that colours paint with. Each holder has one reference; the creator starts with it.
class Pattern : public Allocated {
public:
    explicit Pattern(const char* name); // cut to 255 characters
    Pattern(const Pattern&) = delete;
    Pattern& operator=(const Pattern&) = delete;

    Pattern* Clone() const; // with artwork of its own; null without memory
    Pattern* Retain();
    void Release();

    bool CreateArt(); // an empty group in place of the artwork; false without memory
    void DeleteArt();

    char name[256];
    Rect2D tileBounds;
    ArtGroup* artwork = nullptr; // owned
    Matrix4 tileMatrix;

private:
    ~Pattern() { DeleteArt(); }

    int32_t refCount = 1;
};
