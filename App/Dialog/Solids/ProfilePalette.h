#pragma once

#include "App/Art/ObjectExtension.h"
#include "App/Commands/Solids/ReplaceObjectCommand.h"
#include "App/Dialog/FloatingPalette.h"

#include <map>
#include <optional>

class ObjectWindow;

// What the extrude and the revolve palette have in common. Such a palette follows the current window to its subject,
// opens the windows in which the subject's profile and bevel are drawn, and builds the solid from them.
class ProfilePalette : public FloatingPalette {
public:
    // --- For the windows of profiles and bevels. They reach the window's palette, if that exists.

    static int ApplyWindow(ObjectWindow& window);                               // answers as its ApplyToDocument does
    static void WindowChanged();                                                // one has become changed
    static void KeepSettings(const ObjectWindow& window, const Object3D& lost); // the object that it has outlived
    static void ForgetWindow(const ObjectWindow& window);                       // it is being destroyed

    bool OnCreate() override;
    bool ItemHit(int item, int32_t x, int32_t y, uint16_t flags) override;
    bool ValidateFocusedField() override;
    void SelectionChanged(Window* window) override;
    void CommandDone(Command& command) override;
    void DocumentChanged() override;
    void SetChanged() override;
    void ClearChanged() override;

protected:
    static constexpr int kApplyItem = 1, kDefaultsItem = 2;

    struct Settings {
        float amount; // the depth in points, or the angle in degrees
        bool capped = true;
        bool bevelMode = false; // true: inward
        std::string name = {};
    };

    // An object of a document, flat or built by this palette, or one that is yet to be made. Any of these may be null.
    struct Subject {
        bool Exists() const { return target || profileWindow; }
        bool IsDraft() const { return !target && profileWindow; }
        bool HasWindows() const { return profileWindow || bevelWindow; }
        bool HasDrawing() const; // in them, that is yet to be applied
        bool IsFree() const;     // to be changed: its object is neither hidden nor locked
        bool IsUnbuilt() const;  // free flat artwork

        DocumentWindow* document = nullptr;
        Object3D* target = nullptr;
        ObjectWindow* profileWindow = nullptr;
        ObjectWindow* bevelWindow = nullptr;
    };

    // Two radio buttons with a picture each.
    struct Choice {
        int label, onButton, onPicture, offButton, offPicture;
    };

    // All in which the two palettes differ by a number only.
    struct Form {
        uint16_t templateId;
        PaletteNumber index;
        int16_t menuCommand;
        GeneratorKind kind;
        float defaultAmount;
        int profileWindowType;
        std::optional<int> bevelWindowType;
        int newProfileCaption, editProfileCaption;
        int emptyProfileError;
        int amountLabel, amount, nameLabel, name, profileButton; // items
        Choice caps;
    };

    ProfilePalette(Application* owner, const Form& form);

    void Open() override;   // on the current window's subject
    void Press(int button); // for that subject, visible or not

    // --- What the two do in their own ways

    virtual void ReadRecord(const ObjectExtension& record) = 0; // into the settings
    virtual void LoadItems();
    virtual void UpdateEnabling();
    virtual void ShowAmount() = 0;
    virtual bool AcceptAmount() = 0; // of the focused field; false when the user had to be told
    virtual ObjectWindow* NewProfileWindow() const = 0; // of the subject; null without memory
    // Null when the user has been told why not.
    virtual Command* NewBuildCommand(ReplaceObjectCommand::Request request) = 0;

    // --- For them

    void ShowChoice(const Choice& choice, bool on);
    void EnableChoice(const Choice& choice, bool on);
    void HitChoice(const Choice& choice, int item, bool& setting); // other items are passed over
    void SetAmount(float amount);
    // Takes over a new window for the subject, or null, and opens it. It goes again when `prepare` answers false.
    void OpenWindow(ObjectWindow* window, const std::function<bool(ObjectWindow&)>& prepare);
    static std::unique_ptr<ArtList> CopyArtOf(ObjectWindow& window);
    // Copies of the art's paths. False, with that error, when there are none.
    static bool CollectPaths(ArtList& art, int error, ArtList& paths);

    Settings settings;
    Subject subject;

private:
    static void ForBoth(const std::function<void(ProfilePalette&)>& visit);

    bool Serves(int windowType) const;
    Subject SubjectOf(Window* window) const;
    Subject DraftOf(DocumentWindow* document, const ObjectWindow* window = nullptr) const;
    void CloseLoneBevel();
    bool CanWorkOn(const Object3D& object) const;
    void LoadSettings();
    Settings SettingsOf(const Object3D& object);
    void UpdateApply();

    void ShowProfileWindow();
    bool CloseArtworkWindow();
    void Forget(const ObjectWindow& window);

    // ProfilePaletteApply.cpp
    int Apply();
    int Build();
    bool TakeProfile(std::unique_ptr<ArtList>& profile);
    void DropDraft();
    void HandOverWindows();

    const Form& form;
    std::map<const ObjectWindow*, Settings> draftSettings; // by the window of the profile, which has no object
    bool isBusy = false; // it keeps its subject, whatever becomes of the selection and the current window
};
