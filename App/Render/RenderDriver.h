#pragma once

class Art;
class ArtList;
class Camera;
class Matrix4;
class PaintAttributeTable;
class RasterArt;
class Rect2D;
class Scene3D;

// What the vector renderer needs of a document's window.
class RenderWindow {
public:
    virtual ~RenderWindow() = default;

    virtual Scene3D& GetRenderScene() = 0;
    virtual Camera& GetRenderCamera() = 0;
    virtual const Matrix4& GetLightMatrix() const = 0;
    virtual bool ShowsRenderedArt() const = 0; // any other view type gets outlines

    // The paint of rendered art. Null until the first render that succeeds hands a table over.
    virtual PaintAttributeTable* GetRenderAttributes() = 0;
    virtual void SetRenderAttributes(PaintAttributeTable* attributes) = 0;

    virtual void RenderFailed() = 0; // the window lets go of its rendered art and shows the arrow again
};

// The window's scene, or what is selected of it, as new art. In each object of it that shows something selected, one
// path is selected. Null after a cancel, and after a failure, which has been reported; inside another FailureTrap
// both pass on to that.
ArtList* RenderSceneToArt(RenderWindow& window, bool selectedOnly);

// Selects the first path that was rendered from something selected, and answers whether there is one.
bool MarkSelectedPathArt(Art& rendered);

constexpr int kDrawingsOfEachArt = 2; // by RasterizeArtList, for those who watch its progress

// A new picture of the art on white, with that many pixels to a unit. Without an area it covers the art and one
// unit around it. Null when it can't be made.
RasterArt* RasterizeArtList(ArtList& art, PaintAttributeTable& attributes, float scaleX, float scaleY,
                            const Rect2D* area);
