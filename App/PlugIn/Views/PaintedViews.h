#pragma once

#include "App/PlugIn/Views/ViewTypeHandler.h"

// The painted artwork of an object window, which is hit on its outlines and wherever it is painted.
class BuiltinViewerHandlerB : public ViewTypeHandler {
public:
    using ViewTypeHandler::ViewTypeHandler;

    int HitTest(const IntPoint& point, BaseObject*& hit, Vector3& hitPoint) override;
};

// A document's scene as shaded vector art. A click hits the surface that the face under it was made of.
class BuiltinViewTypeHandlerD : public ViewTypeHandler {
public:
    explicit BuiltinViewTypeHandlerD(ViewHandlerAdapter& view);

    int HitTest(const IntPoint& point, BaseObject*& hit, Vector3& hitPoint) override;
};
