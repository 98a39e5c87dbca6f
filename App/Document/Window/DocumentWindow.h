#pragma once

#include "App/Art/Lists/ArtList.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/UserInterface.h"
#include "App/Document/Dragging/DragDropHelper.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "App/Geometry/BBox3D.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/Scene/Objects/Scene3D.h"

#include <memory>
#include <optional>

class DocumentViewBar;
class DocumentViewHandlers;
class TrackFeedback;
struct StoredDocument;

// How finely the preview is rendered.
enum RenderLevel { kDraftRenderLevel = 1, kFullRenderLevel = 2 };

// What CenterView brings to the middle. Without objects, or without a selection, it is the pasteboard.
enum CenterTarget { kCenterOnView = 0, kCenterOnScene = 1, kCenterOnSelection = 2, kCenterOnPasteboard = 3 };

// A document, and its window: the scene, the camera that shows it, and the artwork rendered from it.
//
// Points and rectangles are in content coordinates. The commands that it answers are the caller's; null is nothing to
// do, or a failure that the user has been told of.
class DocumentWindow : public ViewWindow {
public:
    static constexpr float kParallelLens = 0, kCustomLens = -1; // any other lens is an angle in degrees

    DocumentWindow(Application* owner, WindowKindCode kindCode);
    ~DocumentWindow() override;

    bool CreateViewContents(WindowHandle view) override;
    uint16_t GetResourceId() const override { return kDocumentWindowId; }
    Dialog* CreateViewBar() override;
    Dialog* GetViewBar() const override;
    void SetTitle(const std::string& name) override;
    bool Close() override;
    bool CloseObjectWindows(); // false when the user keeps one

    // --- What it holds
    DocumentWindow* GetDocument() override { return this; }
    Scene3D* GetScene() override { return scene.get(); }
    Camera& GetCamera() const { return cameraMapping->camera; }
    CCDict* GetColorDictionary() override { return scene->attributeTable->dictionary; }
    ViewHandlerAdapter* GetViewHandlers() override;

    // --- Rendered artwork. It is a list by itself, in no Artwork.
    Artwork* GetArtwork() override { return nullptr; }
    ArtList* GetArtList() override { return artwork.get(); }
    PaintAttributeTable* GetArtworkAttributes() override { return artworkAttributes.get(); }
    ArtList* NewArtList(); // the one that it has, or an empty one; null without memory
    void FreeArtwork() { artwork.reset(); }

    // --- The view type
    std::string ViewTypeName() const;
    bool IsViewType(int name) const; // a ViewTypeString
    bool IsVectorViewType() const;   // its picture is art of the vector renderer; other types make pixels
    void SetDrawMode(int mode) override;
    void SelectViewType(int index);
    void ReapplyViewType(); // falls back on the wireframe

    // --- The camera
    void ApplyCameraSettings(float newLens, ViewAngles angles, float newRoll);
    void ApplyPreset(float newLens, ViewAngles angles, float newRoll); // the same as a change of the document

    // --- Notices (DocumentWindowNotices.cpp)
    void ClearUndo() override;
    void CommandDone(Command& command) override;
    void ObjectChanged(Command& command) override;
    void SelectionChanged(Window* window) override;
    void Scrolled(const Preferences& previous) override;

    // --- Drawing (DocumentWindowDrawing.cpp, DocumentWindowAxes.cpp)
    void DrawContents(const IntRect& update, PaintRecord* paint) override;
    int DrawHighlight(const IntRect& rect) override;
    int DrawObjectsInRect(const IntRect& rect, uint32_t drawFlags) override;
    void DrawSelectionMarks(bool) override;
    bool GetSelectionRect(IntRect& rect) override;
    void DrawAxes(const IntRect& rect, bool forViewHandler); // in solid gray for it, otherwise dotted
    void InvalidateAxes();

    // --- Places in the view (DocumentWindowLayout.cpp)
    Vector3 DeviceToScene(const IntPoint& point) const; // as deep as the camera's target
    Vector3 DeviceToSceneAtDepth(const IntPoint& point, const BBox3D& box) const;
    bool HitScene(const Point2D& pagePoint, BaseObject** hit, Vector3& hitPoint);
    void CenterView(int target) override; // a CenterTarget
    void ComputeMargins() override;
    void ViewSizeChanged(int32_t width, int32_t height) override;

    // --- The info box (DocumentWindowInfo.cpp)
    int32_t InfoBoxWidth() const override;
    void DrawInfo(PaintRecord* paint) override;
    bool BuildPopupMenu(Menu& menu, bool) override;
    void DoPopupItem(int16_t id) override;
    void ShowInfo(const std::string& text, bool hasMenu);

    // --- Menus (DocumentWindowMenus.cpp, DocumentWindowEnabling.cpp)
    bool DoMenuCommand(int16_t id) override;
    void EnableMenuCommands(Menu& menu) override;
    bool HasSelection() override { return scene && scene->IsSelected(); }
    bool CanSelectAll() override { return scene && !scene->children.IsEmpty(); }
    void DocumentSetup() override;
    void ImportCustomColors();

    // --- Commands on the selection (DocumentWindowCommands.cpp)
    Command* NewClearCommand() override;
    Command* NewSelectAllCommand() override;
    Command* NewDeselectCommand() override;
    Command* NewDuplicateCommand() override;
    Command* NewTransformAgainCommand() override;
    Command* NewGroupCommand() override;
    Command* NewUngroupCommand() override;
    Command* NewArrangeCommand26() override; // to the front
    Command* NewArrangeCommand27() override; // to the back
    Command* NewTransformCommand(const Matrix4& matrix, bool copies, bool isDuplicate);

    // Makes a command; without memory it tells the user and answers null.
    template<class Kind, class... Arguments>
    Kind* NewCommand(Arguments&&... arguments)
    {
        Kind* const command = new Kind(std::forward<Arguments>(arguments)...);
        if (!command)
            userInterface->NoMemoryAlert();
        return command;
    }

    // --- The clipboard (App/Document/Clipboard)
    Command* Copy() override;
    Command* Cut() override;
    Command* Paste() override;
    bool CanPaste() override;

    // --- Tools (DocumentWindowTools.cpp, DocumentWindowSelecting.cpp, DocumentWindowTransforming.cpp)
    void ViewMouseDown(const EventRecord& event) override;
    void ViewKeyDown(const EventRecord& event) override;
    void AdjustCursor(int32_t x, int32_t y) override;
    int32_t CanUseTool(int32_t tool) override;
    int32_t ToolCursor(int32_t tool, int32_t x, int32_t y, uint16_t modifiers) override;
    Command* SelectToolDown(const EventRecord& event, int32_t tool);
    void StepSurfaceSelection(bool backwards);
    Command* ScaleToolDown(const IntPoint& point) override { return ScaleDrag(point); }
    Command* ScaleDrag(const IntPoint& point) override;
    Command* RotateToolDown(const IntPoint& point) override { return RotateDrag(point); }
    Command* RotateDrag(const IntPoint& point) override;

    // --- The windows of its objects (DocumentWindowObjects.cpp)
    void OpenObject(BaseObject& object); // as a double click does
    void OpenArtworkWindow(Object3D& placedArt);
    void NewArtworkObject(const IntPoint& anchor, const IntPoint& size); // without a size the window has its usual one

    // --- Files (App/Document/Files). Failures are told to the user.
    WindowKindCode GetKind() const override { return fileType ? fileType : kViewWindowKind; }
    bool ReadFile(const FileSpec& file, FourCharCode variant) override; // variant 0: whichever it is
    bool WriteFile(const FileSpec& file, FourCharCode variant) override;
    void Revert() override;
    Command* Import() override;
    Command* Export(int, int) override;
    void Print(bool askUser, int) override;

    // Null until the window is created
    std::unique_ptr<Scene3D> scene;
    std::unique_ptr<CameraMapping> cameraMapping; // which is `viewMapping`
    std::unique_ptr<DocumentViewHandlers> viewHandlers;
    std::unique_ptr<DocumentViewBar> bar;

    std::unique_ptr<ArtList> artwork; // what the view type has rendered, or null
    std::unique_ptr<PaintAttributeTable> artworkAttributes;
    RenderLevel renderLevel = kDraftRenderLevel;
    bool needsRender = false; // the artwork no longer shows the scene

    ViewAngles viewAngles;
    float lens = kParallelLens;
    float roll = 0;
    Matrix4 lightMatrix; // turns the directions of the lights, which are fixed to the view, into the scene

    Vector3 transformOrigin; // of the tools that scale and rotate
    BBox3D selectionBox;     // as their drag began

private:
    void ShowSelectionSummary();
    bool DrawWithViewHandler(const IntRect& update);
    void DrawWithoutViewHandler(const IntRect& update);
    const IntRect& ComputeAxesRect();
    void RenderAgainIfAffected(const Preferences& previous);

    Command* UseTool(const EventRecord& event);
    void Nudge(uint8_t arrow, bool inDepth);
    bool SelectByRubberBand(const IntPoint& start, int mode);
    bool BeginTransformDrag(const IntPoint& point);
    Command* NewCopyingCommand(const TrackFeedback& drag);
    IntPoint TrackArtworkSize(const IntPoint& click);

    bool ReadMetafile(const FileSpec& file);
    void Adopt(StoredDocument& stored);
    void ShowWhatWasRead(const FileSpec& file, FourCharCode variant);

    DragDropHelper dragDrop{*this};
    std::string infoText;
    bool infoHasMenu = false;
    std::optional<IntRect> axesRect; // kept until the camera, the zoom or the layout changes
};

// Renders the scene into the window's artwork, with progress. False when the user has declined or cancelled, and after
// a failure, which has been reported.
bool RunDocumentOperation(DocumentWindow& window);

// Whether anything is painted so that the light makes no difference to it, although it is to be shaded.
bool HasFlatShadedAttribute(const Scene3D& scene, bool selectedOnly);

bool IsPostScriptViewType(const DocumentWindow& window);
