#pragma once

#include "App/Art/Groups/ArtGroup.h"
#include "App/Geometry/Matrix4.h"
#include "App/Geometry/View/GfxPort.h"
#include "App/System/ScopedValue.h"

// Faces meet edge to edge. Where the corner of one lies on the edge of another, rounding leaves a pixel now and then to
// what is behind both. So each is drawn a hair aside before it is drawn in its place.
class TightDrawing {
public:
    TightDrawing(GfxPort& port, PaintAttributeTable& attributes, const Matrix4& toPixels, ViewMapping* guides)
        : port(port),
          attributes(attributes),
          guides(guides),
          inPlace(toPixels),
          aside(toPixels)
    {
        // In pixels. Few edges run in this direction; and to the top left, a shape that ends at the centre of a pixel
        // does not take it.
        constexpr double kHairX = -1.0 / 128, kHairY = -1.0 / 180;
        aside.Translate(kHairX, kHairY, 0);
    }

    // Answers what a drawing loop has given up with, or 0.
    int Draw(ArtList& art)
    {
        for (Art* const item : art)
            if (const int answer = Draw(*item))
                return answer;
        return 0;
    }

private:
    int Draw(Art& item)
    {
        if (item.GetType() == kTypeArtGroup && !(item.flags & (kArtMask | kArtHidden)))
            return Draw(AsInnerContainer(&item)->children);
        if (const int answer = DrawAside(item))
            return answer;
        port.SetMatrix(inPlace);
        DrawMode mode = kDrawPaint;
        return item.DrawToPort(port, attributes, mode, guides);
    }

    // Without strokes and thin parts: those that are a pixel wide would now and then become two wide. Placed artwork
    // has both, since its strokes have become outlines.
    int DrawAside(Art& item)
    {
        const ScopedValue exactly(port.pixelSize, 0);
        const bool isShape = item.GetType() == kTypeArtPath || item.GetType() == kTypeArtCompound;
        if (!isShape && (item.GetFlagsDeep() & (kArtStroked | kArtFrame)))
            return 0;
        port.SetMatrix(aside);
        DrawMode mode = isShape ? kDrawStartColored : kDrawPaint;
        const int answer = item.DrawToPort(port, attributes, mode, nullptr);
        const bool hasPath = mode == kDrawAddOutline;
        return !answer && hasPath && port.FillPath() ? kPainted : answer;
    }

    GfxPort& port;
    PaintAttributeTable& attributes;
    ViewMapping* guides; // null when they are not shown
    Matrix4 inPlace, aside;
};
