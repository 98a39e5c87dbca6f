#pragma once

#include "App/System/PtrList.h"

class Art;
class DocumentWindow;
class GGroup;

// What a scene asks of the object windows. By itself it stands for a program without any.
class SceneWindows {
public:
    virtual ~SceneWindows() = default;

    virtual bool HasObjectWindowNamed(const char* /*name*/) { return false; } // of the current document
    virtual void CloseWindowsOfObjectsIn(GGroup& /*group*/) {}
    // Appends the artwork of each object window of the document; answers 0, or 1 without memory.
    virtual int CollectWindowArt(DocumentWindow& /*document*/, PtrList<Art>& /*artworks*/) { return 0; }
};

inline SceneWindows noSceneWindows;
// Never null. The program sets it at its start.
inline SceneWindows* sceneWindows = &noSceneWindows;
