#pragma once

#include "App/Art/Lists/ArtList.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Geometry/BBox3D.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/Scene/Objects/Scene3D.h"
#include "App/Views/Editor/EditorWindow.h"

#include <memory>
#include <optional>

class DocumentViewBar;
class DocumentViewHandlers;
class TrackFeedback;
struct StoredDocument;

// How finely the preview is rendered.
enum RenderLevel { kDraftRenderLevel = 1, kFullRenderLevel = 2 };

// A document, and its window: the scene, the camera that shows it, and the artwork rendered from it.
class DocumentWindow : public EditorWindow {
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
    void CloseObjectWindows(); // without asking
    bool Save() override;
    bool SaveAs() override;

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
    void ReapplyViewType(); // falls back on the wireframe

    // --- The camera
    void ApplyCameraSettings(float newLens, ViewAngles angles, float newRoll);
    void ApplyPreset(float newLens, ViewAngles angles, float newRoll); // the same as a change of the document

    // --- Notices (DocumentWindowNotices.cpp)
    bool IsDirty() override; // also while the windows of its objects hold work that is not applied
    void ClearUndo() override;
    void CommandDone(Command& command) override;
    void ObjectChanged(Command& command) override;
    void SelectionChanged(Window* window) override;
    void Scrolled(const Preferences& previous) override;
    void RenderAgain(); // for a change that no command tells of

    // --- Drawing (DocumentWindowDrawing.cpp, DocumentWindowAxes.cpp)
    void DrawContents(const IntRect& update, PaintRecord* paint) override;
    int DrawObjectsInRect(const IntRect& rect, uint32_t drawFlags) override;
    void DrawSelectionMarks(bool) override;
    bool GetSelectionRect(IntRect& rect) override;
    void DrawAxes(const IntRect& rect, bool forViewHandler); // in solid gray for it, otherwise dotted

    // --- Places in the view (DocumentWindowLayout.cpp)
    Vector3 DeviceToScene(const IntPoint& point) const; // as deep as the camera's target
    Vector3 DeviceToSceneAtDepth(const IntPoint& point, const BBox3D& box) const;
    bool HitScene(const Point2D& pagePoint, BaseObject** hit, Vector3& hitPoint);
    void ComputeMargins() override;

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
    void OpenCustomColors();
    void ImportCustomColors();

    // --- Commands on the selection (DocumentWindowCommands.cpp)
    Command* NewTransformAgainCommand() override;
    Command* NewArrangeCommand26() override; // to the front
    Command* NewArrangeCommand27() override; // to the back

    // --- The clipboard (App/Document/Clipboard)
    Command* Copy() override;
    Command* Cut() override;
    Command* Paste() override;
    bool CanPaste() override;

    // --- Tools (DocumentWindowTools.cpp, DocumentWindowSelecting.cpp, DocumentWindowTransforming.cpp)
    void ViewKeyDown(const EventRecord& event) override;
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
    Command* Export() override;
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
    bool mayLookFlat = false; // the user has been asked about paint that light cannot change

    ViewAngles viewAngles;
    float lens = kParallelLens;
    float roll = 0;
    Matrix4 lightMatrix; // turns the directions of the lights, which are fixed to the view, into the scene

    Vector3 transformOrigin; // of the tools that scale and rotate
    BBox3D selectionBox;     // as their drag began

private:
    bool AskObjectWindows();
    void ShowSelectionSummary();
    std::optional<IntRect> GetContentsRect(bool selectedOnly) override;
    void DrawOverContents(const IntRect& rect) override;
    const IntRect& ComputeAxesRect();
    void RenderAgainIfAffected(const Preferences& previous);

    Command* UseTool(const EventRecord& event) override;
    int32_t ToolWithAlt(int32_t tool, const IntPoint& point) override;
    Vector3 PositionAt(const IntPoint& point) const override;
    void Nudge(uint8_t arrow, bool inDepth);
    bool BeginTransformDrag(const IntPoint& point);
    Command* NewCopyingCommand(const TrackFeedback& drag);
    IntPoint TrackArtworkSize(const IntPoint& click);

    bool ReadMetafile(const FileSpec& file);
    void Adopt(StoredDocument& stored);
    void ShowWhatWasRead(const FileSpec& file, FourCharCode variant);

    bool haveObjectWindowsAsked = false; // for the saving that goes on
    bool isFormatChosen = false;         // by the user, who knows what an older one can't hold
    std::string infoText;
    bool infoHasMenu = false;
    std::optional<IntRect> axesRect; // kept until the camera, the zoom or the layout changes
};

// Renders the scene into the window's artwork, with progress. False when the user has declined or cancelled, and after
// a failure, which has been reported.
bool RunDocumentOperation(DocumentWindow& window);

// Whether any solid that shows is painted so that the light makes no difference to it, although it is to be shaded.
bool HasFlatShadedAttribute(Scene3D& scene, bool selectedOnly);

bool IsPostScriptViewType(const DocumentWindow& window);
