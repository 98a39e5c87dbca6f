#pragma once

#include "App/Art/Groups/ArtComplex.h"
#include "App/Art/ObjectNames.h"
#include "App/Art/Paint/CCDict.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Paint/Pattern.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Text/ArtText.h"
#include "App/IO/Import/ArtFileReader.h"
#include "App/IO/Import/ForeignWords.h"
#include "App/IO/Import/Gradient.h"
#include "App/IO/Import/Operands.h"
#include "App/IO/Import/TextScanner.h"

#include <map>
#include <optional>

// Reads LM and EPS files, and the art inside documents. It is no PostScript interpreter: it goes through the tokens
// once, acts on the words that it knows and ignores the rest. No input is an error. What is unfinished at the end is
// left out, and so is what there is no memory for; the status says so.
//
// A reader serves one file. Inside a FailureTrap it is made inside that too, and so is whatever receives the list:
//     const uint32_t status = LineamIO().Import(attributes, art, stream, kImportCheckHeader);
class LineamIO final : public ArtFileReader {
public:
    uint32_t Import(PaintAttributeTable& attributes, std::unique_ptr<ArtList>& art, std::istream& stream,
                    uint32_t options) override;

    // Takes the first line. Answers 0 for PostScript, else kReadNoPostScript or kReadEpsWithoutPostScript.
    uint32_t CheckHeader(TextScanner& text);

    bool MetEndWord() const { return metEndWord; } // that closes the art inside a document

private:
    // The containers that are being filled, from the outermost.
    struct Nesting {
        std::vector<std::unique_ptr<ArtComplex>> open;
        int64_t notKept = 0;        // begun too deep or without memory, and not ended
        int64_t compounds = 0;      // begun and not ended, kept or not
        uint32_t compoundPaint = 0; // the flags that the parts of the compound were painted with
        ArtComplex* tile = nullptr; // of the pattern being defined: it gets what the list would
    };
    struct PaintOperator;
    struct TextObject;
    struct PatternReleaser {
        void operator()(Pattern* pattern) const { pattern->Release(); }
    };
    using HeldPattern = std::unique_ptr<Pattern, PatternReleaser>;
    template<class Value>
    using ByName = std::map<std::string, Value, std::less<>>;

    // Each Read...Operator acts on the tokens of its theme, and answers false for all others.

    // --- The frame (LineamIO.cpp)
    void Parse();
    void ReadOnlyCustomColors();
    void Dispatch(int token);
    bool ReadOperand(int token);
    bool ReadMarkOperator(int token);
    bool ReadSectionOperator(int token);
    void ReadEndWord();
    int NextToken();
    int NextTokenInside(); // of something that has yet to end
    void SkipTo(std::initializer_list<int> closingTokens);
    void SkipProlog(int closingToken);
    void SkipPlacedFile();
    void ReadNumbersUpTo(int closingToken);
    void ReadCreator();
    void JudgeForeignWords();
    void MergeCustomColors();
    bool NoteMemory(bool wasEnough); // answers it

    // --- Paths (LineamIOPaths.cpp)
    bool ReadPathOperator(int token);
    void MoveTo(const Point2D& point);
    void LineTo(const Point2D& point, bool corner);
    void CurveTo(const Point2D& control1, const Point2D& control2, const Point2D& end, bool corner);
    void AppendSegment(Segment2D* segment, bool corner);
    bool ReadPaintOperator(int token);
    void Paint(int token);
    void PaintGuide();
    std::unique_ptr<ArtPath> FinishPath(int token); // null without one that has segments
    void CloseOrOpen(Path2D& contour, const PaintOperator& paint);

    // --- Paint (LineamIOPaint.cpp)
    bool ReadColorOperator(int token);
    bool ReadPatternOperator(int token);
    bool ReadStrokeOperator(int token);
    ColorValue PopColor(int token);
    void MakeCustom(ColorValue& color, const char* name);
    void ApplyPatternPaint(bool isStroke);
    void ReadLineWidth();
    void ReadDash();
    void ReadAttributeIndex();
    int ReadCustomColors(); // answers the token behind them
    PaintAttribute& ChangePaint();
    void RegisterAttribute(uint32_t paintFlags); // kArtStroked and kArtFilled
    void GivePaint(Art& art, uint32_t paintFlags);

    // --- Containers and names (LineamIOContainers.cpp)
    bool ReadContainerOperator(int token);
    ArtComplex* OpenContainer() const { return nesting.open.empty() ? nullptr : nesting.open.back().get(); }
    void Open(ArtComplex* container, uint32_t flags);
    std::unique_ptr<ArtComplex> Close(); // null for one without children
    void BeginGroup(bool clips);
    void EndGroup();
    void BeginCompound();
    std::unique_ptr<ArtComplex> EndCompound();
    std::unique_ptr<ArtComplex> CloseCompound();
    void CloseContainers();               // when the input ended inside them
    void Place(std::unique_ptr<Art> art); // which may be null
    Art* LastPlaced() const;              // in the same container
    void MarkMask();
    void NameCurrentObject();
    void GiveState(Art* begun); // and the name of what comes next; it may be null
    void GiveNextName(Art* begun);
    void GiveDefaultName(Art& art, ObjectNameText kind);

    // --- Gradients (LineamIOGradients.cpp)
    bool ReadGradientOperator(int token);
    void ReadGradientDefinition();
    GradientStop PopGradientStop();
    void BeginGradientFill();
    void ReadGradientFill();
    GradientPlace PopGradientPlace();
    std::unique_ptr<Art> CopyGradientStroke();
    void FillWithGradient(const GradientPlace& place);
    void EndGradientFill();

    // --- Text (LineamIOText.cpp, LineamIOTextObject.cpp)
    bool ReadLineTextOperator(int token);
    bool ReadNativeTextOperator(int token);
    bool OpenText();
    void InsertTextRun(float tracking);
    void SetTracking(int32_t from, int32_t to, float tracking);
    void FinishText(const Matrix4& matrix);
    TextFont& CurrentFont();
    void SetFontSize(float size);
    void UseNamedFont();
    const char* LastNameWithoutSlash() const { return lastName.c_str() + !lastName.empty(); }
    static const char* BaseFontName(const char* encodedName) { return encodedName + (*encodedName == '_'); }
    static bool FindProgramFont(const char* name, TextFont& font);
    static TextFont FontOrDefault(const char* name);
    void ReadTextObject();
    bool ReadTextPlacement(int token, TextObject& object);
    void ReadTextContent(int token, TextObject& object);
    void ReadTextFont(const TextObject& object);
    void StartNextPiece(const TextObject& object);
    void FinishTextObject(const TextObject& object);

    // --- The setup (LineamIOSetup.cpp)
    void ReadSetup();
    void ReadEncodingComment();
    void ReadPatternDefinition();
    HeldPattern ReadPatternHeader();
    bool ReadTile(Pattern& pattern); // false when the file ends in it
    void ReadTileToken(int token, const Rect2D& tileBounds);
    void AddTileBackground(const Rect2D& tileBounds);

    // --- Pictures (LineamIOImage.cpp)
    bool ReadImageOperator(int token);
    void ReadImage();
    void EndImage();
    bool GiveStrokeToPicture(const ArtPath* path); // false when it is a path of its own

    // What is read, and where it goes
    std::optional<TextScanner> scanner;
    PaintAttributeTable* table = nullptr;
    ArtList* result = nullptr;
    uint32_t options = 0;
    int32_t headerLevel = 3;
    int32_t creatorVersion = 0; // of this program, when it wrote the file
    bool isDone = false;
    bool metEndWord = false;
    int64_t openDictionaries = 0;
    ForeignWords foreignWords; // of a whole file
    bool isInProlog = false;

    Operands operands;
    std::string lastString;
    std::string lastName; // with its slash

    // What is being built
    Nesting nesting;
    std::unique_ptr<ArtPath> currentPath;
    std::unique_ptr<RasterArt> openImage;
    const Art* endedImage = nullptr; // the last one, which may not exist any more
    bool isPictureStroke = false;    // the path that comes next
    std::unique_ptr<ArtText> openText;
    std::unique_ptr<Art> gradientShape; // a copy of the mask whose gradient is to come
    uint32_t nextState = 0;             // kArtHidden and kArtLocked, for the path, text or picture that comes next
    std::string nextName;               // of that, or of a container
    Point2D currentPoint;
    int32_t pathDirection = -1;
    std::map<ObjectNameText, std::string> defaultNames;

    // Paint
    PaintAttribute attribute;
    std::array<std::optional<int32_t>, kArtPainted + 1> registered; // its index by the paint flags, until it changes
    int32_t attributeIndex = 0;                                     // for new art
    bool isIndexGiven = false;                                      // by the file, whatever the paint says
    bool hasStrokeColor = false;
    CCDict readColors;

    // Text
    std::optional<TextFont> currentFont;
    Matrix4 lineMatrix;
    float lineLeading = 0;
    float horizontalScale = 1;
    float rise = 0;
    bool isTextHorizontal = true;

    // What the setup defines
    ByName<TextFont> describedFonts; // by the names that texts call them
    const TextFont* lastDescribedFont = nullptr;
    ByName<HeldPattern> patterns;
    ByName<GradientDef> gradients;
    GradientPixelBudget gradientBudget;
};
