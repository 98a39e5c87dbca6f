#pragma once

#include "App/Dialog/FloatingPalette.h"
#include "App/Geometry/Matrix4.h"
#include "App/Geometry/Vector3.h"

#include <array>

class Object3D;
class ViewWindow;

// What the move, scale and rotate palettes share: three fields, and buttons that change the current window's selection,
// or a copy of it, by them. Nothing of the selection is kept: it is read whenever it is needed.
class TransformPalette : public FloatingPalette {
public:
    static void Refresh(); // those of them that are visible

    bool OnCreate() override;
    bool ItemHit(int item, int32_t x, int32_t y, uint16_t flags) override;
    bool ValidateFocusedField() override;

    void SelectionChanged(Window* window) override;
    void CommandDone(Command& command) override;
    void DocumentChanged() override { SelectionChanged(nullptr); }
    void DocumentClosed(int32_t) override { SelectionChanged(nullptr); }

protected:
    struct Form {
        uint16_t templateId;
        PaletteNumber paletteIndex;
        int16_t menuCommand;
        int copyButton, resetButton; // the one that applies is item 1
        std::array<int, 3> fields;   // each has its caption before it
        uint32_t fieldKind;
        int decimals;
        float neutral; // the value that changes nothing
    };

    struct Subject {
        ViewWindow* window = nullptr;
        bool isPlanar = false; // it is an object's window
        bool hasTarget = false;
        Vector3 worldCenter;
        const Object3D* single = nullptr; // when exactly one object is selected
    };

    TransformPalette(Application* owner, const Form& form);

    virtual void LoadFields(const Subject& subject) = 0; // the items beside the two buttons
    virtual void ChoiceHit(int item) = 0;   // any other than those of the form, and the fields while they are typed in
    virtual bool CheckField(int field) = 0; // when it is left with a number; false after an alert
    // Null after an alert. For a copy it is MakeCopy's.
    virtual Command* NewCommand(const Subject& subject, bool copies) = 0;

    Subject GetSubject() const;
    Vector3 ReadFields() const; // lengths in points
    void ShowFields(const Vector3& values, int exceptField = 0);
    void ShowChoice(int firstButton, int secondButton, bool isEnabled, bool isFirst); // neither while they are off
    bool KeepWithin(int field, float low, float high, int rangeString);               // of a plain number

    // The change, made about the selection's centre and along the scene's axes or those of the single object.
    static Matrix4 AboutCenter(const Subject& subject, const Matrix4& change, bool ownAxes);
    Command* MakeCopy(const Subject& subject, const Matrix4& matrix);
    Command* AlertIfNull(Command* command);

    const Form form;

private:
    void Open() override;
    void Apply(bool copies);
    void EnableButtons(bool on);
};
