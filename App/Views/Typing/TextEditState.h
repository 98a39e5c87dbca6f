#pragma once

#include "App/Art/Text/TextFont.h"
#include "App/Art/Text/TextWindow.h"
#include "App/Geometry/IntRect.h"
#include "App/Geometry/Rect2D.h"
#include "App/System/PtrList.h"

#include <functional>
#include <string_view>

class Art;
class GfxPort;
class ObjectWindow;
class TextBuffer;

// The text tool of one object window: the font of new text, and the one text that is open for typing. Whatever changes
// that text is recorded in the window's undo list, a run of like changes as one step.
class TextEditState final : public TextWindow, public Allocated {
public:
    static constexpr int32_t kLongestText = 99; // characters

    explicit TextEditState(ObjectWindow& window);
    ~TextEditState() override;

    // --- For the text palette. False means that there was no memory, which the user is told.
    bool ApplyFont(const TextFont& newFont, bool showInPalette, bool record);
    // The tracking of that range, in thousandths of the size: `value` itself, or so much more when `relative`.
    bool ApplyStyle(int32_t start, int32_t end, float value, bool relative, bool record = true);
    bool ApplyDirection(bool horizontal);

    // --- Mouse, keys and clipboard (TextEditStateInput.cpp)
    void TextMouseDown(const IntPoint& point, uint16_t modifiers);
    void TextKeyDown(uint8_t key, uint16_t modifiers);
    bool CopyText(); // in place of what the clipboard store holds
    void CutText();
    void ClearText();
    void PasteText(std::string_view bytes); // opens a new text when none is open
    void SelectText(int32_t start, int32_t end);
    bool CommitTextEdit(); // false when the text stays open

    // --- For its commands
    void SetOpenText(ArtText* text);                             // null closes it
    void Change(const std::function<void(TextBuffer&)>& change); // the open text, and shows that
    void ShowTracking() const;                                   // in the palette

    // --- As the window of texts
    void Attach(Art& art); // all texts in it
    int AddText(ArtText& text) override { return attachedTexts.Append(&text); }
    void RemoveText(ArtText& text) override;
    const ArtText* GetEditedText() const override { return textArt; }
    ViewMapping& GetMapping() override;

    // --- Drawing (TextEditStateDrawing.cpp)
    Rect2D GetEditFrame() const override;
    void DrawEditedText(ViewMapping& mapping, const Matrix4& matrix) override;
    void TellTextPlace() const; // to input methods: they compose there, and get no keys while no text is open
    void BlinkCaret();          // when it is time to
    void Redraw() const;

    ObjectWindow& window;
    TextFont font;
    ArtText* textArt = nullptr; // the open one, in the window's artwork

private:
    void DrawCharacters(ViewMapping& mapping, const Matrix4& matrix);
    void ShowCharacters(GfxPort& port, const ViewMapping& mapping, const Matrix4& matrix);
    bool OpenNewText(const Point2D& origin);
    bool OpenText(ArtText& text);
    void TrackSelection(const IntPoint& point, uint16_t modifiers);
    int32_t IndexAt(const IntPoint& point) const;
    void MoveCaret(uint8_t key, uint16_t modifiers);
    void Insert(std::string_view bytes);
    void Delete(uint8_t key);
    bool BeginTyping();
    void RestartCaret();

    PtrList<ArtText> attachedTexts; // not owned
    bool newTypingCommand = false;  // the next change starts a step of its own
    bool isCaretShown = true;
    uint32_t caretTime = 0; // when that last changed, in ticks
    uint8_t leadByte = 0;   // of a character whose second byte is still to come
};
