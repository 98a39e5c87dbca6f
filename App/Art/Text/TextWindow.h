#pragma once

#include "App/Geometry/Rect2D.h"

class ArtText;
class Matrix4;
class ViewMapping;

// The window that shows text art and in which it is typed. While a text is being edited its outlines are
// stale, and the window draws it.
class TextWindow {
public:
    virtual ~TextWindow() = default;

    virtual int AddText(ArtText& text) = 0;     // 1 without memory
    virtual void RemoveText(ArtText& text) = 0; // ignores a text that it does not know

    virtual const ArtText* GetEditedText() const = 0; // null when none is
    virtual Rect2D GetEditFrame() const = 0;          // of the edited text, on the page
    // Draws the edited text live, with its caret when the window has the focus.
    virtual void DrawEditedText(ViewMapping& mapping, const Matrix4& matrix) = 0;
    virtual ViewMapping& GetMapping() = 0;
};
