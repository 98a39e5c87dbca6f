#pragma once

#include "App/Art/Artwork.h"
#include "App/Commands/Workspace.h"
#include "App/Document/Placing/ImportCommand.h"
#include "App/Geometry/Vector3.h"
#include "App/Views/Editor/EditorWindow.h"

#include <memory>
#include <string>

class Object3D;
class ObjectWindowBar;
class PenTool;
class TextEditState;
class ViewHandlerSet;

// What WindowType answers.
enum ObjectWindowType {
    kPlacedArtWindow = 0,
    kRevolveProfileWindow = 1,
    kExtrudeBevelWindow = 2,
    kExtrudeProfileWindow = 3,
    kMappingWindow = ViewWindow::kMappingWindowType,
};

// A window in which a copy of one object's flat artwork is drawn and edited, with an undo list of its own. The
// document changes only when the window is applied. By itself it is the window of artwork that stands in the scene.
class ObjectWindow : public EditorWindow {
public:
    // What applying answers besides 0 and the results of commands: the artwork was empty, and the window is gone.
    static constexpr int kEmptied = -1;

    // Without an object it is the window of one that is yet to be made.
    ObjectWindow(Application* owner, DocumentWindow& document, Object3D* object,
                 WindowKindCode kindCode = FourCC("ART3"));
    ~ObjectWindow() override;
    // Takes a window just made, or null, and creates, lists and shows it. After a failure, which is told, it is gone.
    static bool Open(ObjectWindow* window);
    bool CreateViewContents(WindowHandle view) override;
    uint16_t GetResourceId() const override { return kObjectWindowId; }
    bool Close() override;
    int AskSaveChanges() override;

    // --- Its object (ObjectWindowObject.cpp)
    virtual int ApplyToDocument();           // which may delete the window, whatever it answers
    virtual void Retarget(Object3D& toShow); // which replaces its object
    bool OutlivesObject() override;
    bool HasLostObject() const { return lostObject != 0; }
    bool HasLostSameAs(const ObjectWindow& other) const { return HasLostObject() && lostObject == other.lostObject; }
    bool TakeBackObject(Object3D& returned); // false when it is another
    // Whether the window's art goes to that object or surface; and what the document has done with the art since.
    virtual bool AppliesTo(const BaseObject& target) const { return object == &target; }
    virtual void AppliedArtUndone();
    void AppliedArtRedone();
    void AppliedArtRepainted(const NewPaint& newPaint);
    void SetName(const std::string& text);
    void UpdateTitle() override;
    int WindowType() const override { return kPlacedArtWindow; }
    const BaseObject* ShownObject() const override;
    std::string ObjectName() const override { return name; }
    DocumentWindow* GetDocument() override { return &documentWindow; }
    Scene3D* GetScene() override;
    Artwork* GetArtwork() override { return artwork.get(); }
    PaintAttributeTable* GetArtworkAttributes() override;
    CCDict* GetColorDictionary() override;
    ViewHandlerAdapter* GetViewHandlers() override;

    // --- Commands and notices (ObjectWindowNotices.cpp)
    int DoCommand(Command* command) override;
    void CommandDone(Command& command) override;
    void ObjectChanged(Command& command) override;
    bool IsDirty() override { return changed; }
    void SetChanged() override;
    void ClearChanged() override;
    virtual void ShowChanged(bool isChanged); // since it was last applied
    bool TakeFocus() override;
    bool LoseFocus() override;
    void OnActivate() override;
    void OnRectChanged(const IntRect& rect) override;
    void OnTimer() override;
    void PreferencesChanged(int32_t tool) override;
    void Scrolled(const Preferences& previous) override;

    // --- Text
    bool IsEditingText() const override;
    void RegisterTextArt(Art& art) override;
    bool FinishTextEdit(); // false when the text has to stay open, which the user is told

    // --- The view (ObjectWindowView.cpp)
    Dialog* CreateViewBar() override;
    Dialog* GetViewBar() const override;
    void SetDrawMode(int mode) override;
    bool PrepareView() override;
    int DrawObjectsInRect(const IntRect& rect, uint32_t drawFlags) override;
    void DrawSelectionMarks(bool alsoSelectedParts) override;
    bool GetSelectionRect(IntRect& rect) override;
    int HitArt(const Point2D& pagePoint, BaseObject*& hit) override;
    Point2D DeviceToPage(const IntPoint& point) const;

    // --- Menus (ObjectWindowMenus.cpp, ObjectWindowEnabling.cpp)
    bool DoMenuCommand(int16_t id) override;
    void EnableMenuCommands(Menu& menu) override;

    // --- Editing and files (ObjectWindowCommands.cpp)
    bool HasSelection() override;
    bool CanSelectAll() override;
    bool CanPaste() override;
    Command* Copy() override;
    Command* Cut() override;
    Command* Paste() override;
    Command* NewClearCommand() override;
    Command* NewSelectAllCommand() override;
    Command* NewDeselectCommand() override;
    Command* NewTransformAgainCommand() override;
    Command* NewArrangeCommand26() override; // to the front
    Command* NewArrangeCommand27() override; // to the back
    Command* NewTransformCommand(const Matrix4& matrix, bool copies, bool isDuplicate) override;
    Command* NewCompoundPathCommand();
    Command* NewReleaseCompoundCommand();
    Command* NewGroupArtCommand(); // under a mask
    Command* NewUngroupArtCommand();
    Command* NewArtHideCommand(); // makes guides
    Command* NewArtShowCommand();
    Command* NewCreateOutlinesCommand();
    Command* Import() override;
    Command* Export() override;
    void Print(bool askUser, int) override;
    void Revert() override {}

    // --- Tools (ObjectWindowTools.cpp, ObjectWindowSelecting.cpp, ObjectWindowTransforming.cpp)
    void ViewKeyDown(const EventRecord& event) override;
    int32_t CanUseTool(int32_t tool) override { return tool; }
    int32_t ToolCursor(int32_t tool, int32_t x, int32_t y, uint16_t modifiers) override;
    Command* ScaleToolDown(const IntPoint& point) override;
    Command* ScaleDrag(const IntPoint& point) override;
    Command* RotateToolDown(const IntPoint& point) override;
    Command* RotateDrag(const IntPoint& point) override;

    DocumentWindow& documentWindow;
    Object3D* object;          // the document's; null until a new one has been applied, and while it is lost
    std::string name;          // of the object, or for it
    Vector3 newObjectPosition; // in the scene
    Point2D referencePoint;    // on the page: what the tools scale and rotate about

    // Null until the window is created
    std::unique_ptr<Artwork> artwork;
    std::unique_ptr<TextEditState> textEdit;
    std::unique_ptr<PenTool> penTool;
    std::unique_ptr<ViewHandlerSet> viewHandlers;
    std::unique_ptr<ObjectWindowBar> bar;

protected:
    virtual bool LoadObject(); // into the empty artwork; false without memory
    virtual void LoadAnew();   // in place of all that it shows
    virtual bool Arrange();    // once it is created, before it is shown; false after a failure that has been told
    virtual ImportPlace PlaceForArt() const { return {}; } // that is imported or pasted
    bool LoadArt(const ArtList* art);                      // copies, in place of all; false without memory
    void DropArtwork();                                    // with its undo list
    void LoseObject();                                     // which may delete the window
    bool CanChangeObject() const;                          // or it is locked, which the user is told

private:
    IntRect* RememberedRect() const; // in the preferences; null when there is none
    void Adopt(Object3D& shown);
    bool DiffersFromDocument() const;
    void FollowChange(const Command& command);
    std::optional<IntRect> GetContentsRect(bool selectedOnly) override;
    Command* UseTool(const EventRecord& event) override;
    int CursorOfTool(const IntPoint& point) override;
    int32_t ToolWithAlt(int32_t tool, const IntPoint& point) override;
    Vector3 PositionAt(const IntPoint& point) const override;
    Command* SelectToolDown(const EventRecord& event);
    void DoubleClickOn(BaseObject& hit, const EventRecord& event);
    Command* MoveDrag(const IntPoint& point, BaseObject& hit, int hitKind);
    bool TakeReferencePoint(const IntPoint& point);
    bool BeginAboutSelection(const IntPoint& point, int32_t dragTool);
    Command* TrackScaling(const IntPoint& point);
    Command* TrackRotation(const IntPoint& point);

    std::unique_ptr<ViewMapping> pageMapping; // which is `viewMapping`
    uintptr_t lostObject = 0;                 // the mark of the object that has left the document; 0: none has
    int undoneApplies = 0;                    // that the document could redo
    bool locksObject = false;                 // all was locked in the drawing when it was last applied
    static inline uintptr_t lastLostObject = 0;
};

ObjectWindow* AsObjectWindow(Window* window); // null for any other window, and for none
