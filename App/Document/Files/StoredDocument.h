#pragma once

#include "App/Commands/State/MovePageCommand.h"
#include "App/Geometry/View/Camera.h"
#include "App/IO/Streams/FileSpec.h"
#include "App/Scene/Objects/Scene3D.h"

#include <memory>

class DocumentWindow;

// What a document's file holds. It is read apart from the window, which loses nothing when that fails.
struct StoredDocument {
    FourCharCode variant;
    std::unique_ptr<Scene3D> scene; // its list of lights may be empty
    Camera camera;
    PageRects rects;
};

// Variant 0 is whichever the file is; what it lacks is as the window has it. Null after a failure, which the user has
// been told of. What did not stop the reading is among the reading warnings.
std::unique_ptr<StoredDocument> ReadStoredDocument(const FileSpec& file, FourCharCode variant,
                                                   const DocumentWindow& window);

// Whether a file of that variant has no place for something that the user has made: names, strokes and shade colors,
// saved and rolled views, the page, and what solids were drawn from, such as letters.
bool HoldsMoreThan(const DocumentWindow& window, FourCharCode variant);
