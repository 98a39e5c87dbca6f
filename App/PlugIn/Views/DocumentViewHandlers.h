#pragma once

#include "App/PlugIn/Views/ViewHandlerAdapter.h"

// The view types of a document window. It starts with the preferred one, and falls back on the wireframe whenever a
// type is missing or fails.
class DocumentViewHandlers : public ViewHandlerAdapter {
public:
    bool Init(ViewWindow& owner) override; // false when no type can be created
    bool Activate(int index) override;

    int FallbackIndex() const { return fallback; }

private:
    void AddMenuItems();

    int fallback = kNone;
};
