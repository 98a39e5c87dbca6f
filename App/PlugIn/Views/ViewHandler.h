#pragma once

#include "App/Framework/Windows/ViewWindow.h"
#include "App/PlugIn/Views/ViewTypeHandler.h"

// Shows the outlines of what a window holds, in black and white. One world keeps the contents, the other the contents
// with the selection's marks or the dragged objects on top, which is what the screen shows. Each is drawn again only
// where it is out of date.
class ViewHandler : public ViewTypeHandler {
public:
    using ViewTypeHandler::ViewTypeHandler;

    bool Draw(const IntRect& rect) override;
    void CommandDone(const Command& command) override;
    int HitTest(const IntPoint& point, BaseObject*& hit, Vector3& hitPoint) override;
    void RefreshMarksIn(const IntRect& changed) override;

    void BeginTracking() override;
    void TrackCommand(const Command& command) override;
    void EndTracking() override;

    int DrawContents(const IntRect& rect, uint32_t drawFlags); // into their world; answers what drawing does

private:
    // In an object window the dragged art also stays where it was, unless its tracker says otherwise.
    bool TrackInPlace() const { return !document && window.drawFlagB && !window.IsEditingText(); }
    void Invalidate() override { sceneDirty = true; }
    void CarryOver(OffscreenBitmap&) override {}
    bool HasGrayAxes() const override { return false; }

    OffscreenBitmap& Contents() const { return *spareWorld; }
    OffscreenBitmap& Composite() const { return *marksWorld; }

    IntRect ComputeDamage(const Command& command) const;
    void UpdateContents();
    void RedrawMarksLayer(const IntRect& rect);
    void ComposeStep(const Command& command, const IntRect& damage);

    IntRect staleContents; // beside the port's first invalid area; `sceneDirty` stands for all of it
    IntRect staleMarks;

    bool trackingStarted = false;
    IntRect firstStep; // the damage of each
    IntRect lastStep;
    IntRect shownFeedback; // where the last one has drawn the tracker's own
};
