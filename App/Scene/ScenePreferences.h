#pragma once

// What the 3D model asks of the preferences. By itself it answers for a program in which nothing is switched on.
class ScenePreferences {
public:
    virtual ~ScenePreferences() = default;

    virtual bool DrawsMappedArt() const { return false; }       // in the wireframes of views
    virtual bool WantsInnerPatchLines() const { return false; } // ask ShowsInnerPatchLines
};

inline ScenePreferences plainScenePreferences;
// Never null. The program sets it at its start.
inline ScenePreferences* scenePreferences = &plainScenePreferences;

// While one exists, patches are drawn without their inner lines, whatever the preferences say.
class InnerPatchLinesOff {
public:
    InnerPatchLinesOff() { ++count; }
    ~InnerPatchLinesOff() { --count; }
    InnerPatchLinesOff(const InnerPatchLinesOff&) = delete;
    InnerPatchLinesOff& operator=(const InnerPatchLinesOff&) = delete;

    static bool IsInForce() { return count > 0; }

private:
    static inline int count = 0;
};

inline bool ShowsInnerPatchLines()
{
    return !InnerPatchLinesOff::IsInForce() && scenePreferences->WantsInnerPatchLines();
}
