/*
 * Gives drag tests a scene with one selected box and takes the place of the readout, so that the
 * numbers a drag reports end up in one vector, which IsNear compares within a tolerance. The
 * readout is redirected only while WithKeys runs the drag.
 */
#pragma once

#include "App/System/ScopedValue.h"
#include "App/Views/Feedback/DragReadout.h"
#include "Tests/App/PlugIn/Views/SceneViewFixture.h"

// A document with one selected box around the origin, and the numbers that drags show.
class FeedbackFixture : public SceneViewFixture, public DragReadout {
public:
    void SetUp() override
    {
        SceneViewFixture::SetUp();
        box = &Add(NewBox());
        Select({box});
    }

    void ShowPosition(const Vector3& position) override { shown = position; }
    void ShowSize(const Vector3& size) override { shown = size; }
    void ShowScale(const Vector3& factors, bool) override { shown = factors; }
    // The angles arrive in the order z, y, x and are kept as x, y, z.
    void ShowAngles(double aboutZ, double aboutY, double aboutX) override { shown = Vector3(aboutX, aboutY, aboutZ); }

    // Runs the drag with the keys held; it is given the click.
    template<class Drag>
    bool WithKeys(const std::vector<const char*>& keys, const std::vector<IntPoint>& path, Drag drag)
    {
        for (const char* key : keys)
            Hold(key);
        // The comma keeps the temporary alive until the drag has returned; as a statement of its
        // own it would put the old readout back before the drag began.
        const bool answer = (ScopedValue<DragReadout*>(dragReadout, this), drag(BeginDrag(path)));
        for (const char* key : keys)
            LetGo(key);
        return answer;
    }

    GObject* box = nullptr;
    Vector3 shown;
};

inline testing::AssertionResult IsNear(const Vector3& found, const Vector3& expected, double tolerance = 0.05)
{
    if ((found - expected).Length() <= tolerance)
        return testing::AssertionSuccess();
    return testing::AssertionFailure() << "it is " << found.x << ", " << found.y << ", " << found.z;
}
