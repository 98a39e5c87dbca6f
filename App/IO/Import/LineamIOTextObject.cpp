/*
 * Reads one text object up to its end operator and passes it to FinishText. ReadTextObject offers
 * each token to the readers of operands, colors, patterns, placement and content, and the first
 * that takes it ends the search. What belongs to the object, such as its matrix, render mode and
 * tracking, stays in a TextObject, while rise, horizontal scale and direction are members of
 * LineamIO and outlast it. Text on a path can be finished several times, once for each piece.
 */
#include "App/IO/Import/LineamIO.h"
#include "App/IO/TextRenderMode.h"

// What holds from the beginning of a text object to its end.
struct LineamIO::TextObject {
    static constexpr int32_t kOnPath = 2;

    bool isOnPath = false;
    Matrix4 matrix;
    int32_t renderMode = kTextFilled;
    float leading = 0;
    float tracking = 0;
    bool hasRun = false;
    // Counts only numbers outside brackets, since just those lie on the stack from which
    // ReadTextFont drops.
    std::size_t numbersBehindName = 0;
};

void LineamIO::ReadTextObject()
{
    TextObject object;
    // Popped before OpenText, so the operand is off the stack even when no text can be opened.
    object.isOnPath = operands.PopInt() == TextObject::kOnPath;
    if (!OpenText())
        return;
    // openText is tested in each round because StartNextPiece closes one text and may leave none
    // open, and the placement code dereferences it.
    for (int token = NextTokenInside(); token != kTokenEnd && openText; token = NextTokenInside()) {
        if (token == kLMEndText)
            return FinishTextObject(object);
        if (token == kTokenName)
            object.numbersBehindName = 0;
        object.numbersBehindName += IsNumber(token) && !operands.IsInBrackets();
        if (!ReadOperand(token) && !ReadColorOperator(token) && !ReadPatternOperator(token) &&
            !ReadTextPlacement(token, object))
            ReadTextContent(token, object);
    }
    // Reached without an end operator: what was gathered is dropped, not finished.
    openText.reset();
}

bool LineamIO::ReadTextPlacement(int token, TextObject& object)
{
    switch (token) {
    case kLMTextPath:
        operands.Pop(); // where on the path it starts
        object.matrix = operands.PopMatrix();
        return true;
    case kLMTextMatrix:
        // The piece has to be finished before the new matrix is stored, as it is still placed by
        // the old one.
        if (object.isOnPath && openText->buffer.Count() > 0)
            StartNextPiece(object);
        object.matrix = operands.PopMatrix();
        return true;
    case kLMMoveText: {
        const Point2D step = operands.PopPoint();
        object.matrix.Translate(step.x, step.y, 0);
        return true;
    }
    case kLMLeading:
        object.leading = operands.Pop<2>()[0];
        return true;
    case kLMNextLine:
        object.matrix.Translate(0, -object.leading, 0);
        return true;
    case kLMRise:
        rise = operands.Pop();
        return true;
    case kLMHorizontalScale:
        horizontalScale = operands.Pop() / 100;
        return true;
    case kLMVerticalText:
        isTextHorizontal = operands.PopInt() == 0;
        openText->buffer.SetHorizontal(isTextHorizontal);
        return true;
    case kLMTextOrientation:
        openText->buffer.SetHorizontal(scanner->ReadInt() == 1);
        return true;
    default:
        return false;
    }
}

void LineamIO::ReadTextContent(int token, TextObject& object)
{
    if (token == kLMTextRun) {
        InsertTextRun(object.tracking);
        object.hasRun = true;
    } else if (token == kLMOverflowRun) {
        // On a path, an overflow run that follows an ordinary run is left out, so its characters
        // are not inserted a second time.
        const bool repeatsRuns = object.isOnPath && object.hasRun;
        if (!repeatsRuns && !lastString.starts_with('\r'))
            InsertTextRun(object.tracking);
    } else if (token == kLMFont)
        ReadTextFont(object);
    else if (token == kLMRenderMode)
        object.renderMode = operands.PopInt();
    else if (token == kLMTracking)
        object.tracking = operands.Pop();
    else if (token == kLMAlignment || token == kLMCharacterDirection)
        operands.Pop();
    else if (token == kLMResetPatternMatrix)
        operands.PopMatrix();
}

// The first number behind the name is the size.
void LineamIO::ReadTextFont(const TextObject& object)
{
    UseNamedFont();
    // With 12, 3 and 1 behind the name, two numbers are dropped and 12 becomes the size. The
    // maximum keeps a count of 0 from wrapping around when 1 is subtracted.
    operands.Drop(std::max<std::size_t>(object.numbersBehindName, 1) - 1);
    SetFontSize(operands.Pop());
}

// Text on a path comes in pieces, each with its own matrix.
void LineamIO::StartNextPiece(const TextObject& object)
{
    // A kLMTextOrientation may have turned the buffer alone, so the direction kept by the reader
    // is put back first.
    openText->buffer.SetHorizontal(isTextHorizontal);
    FinishTextObject(object);
    OpenText();
}

void LineamIO::FinishTextObject(const TextObject& object)
{
    const bool isBoth = object.renderMode == kTextFilledAndStroked;
    RegisterAttribute((isBoth || object.renderMode == kTextStroked ? kArtStroked : 0u) |
                      (isBoth || object.renderMode == kTextFilled ? kArtFilled : 0u));
    // Rise and horizontal scale come in only here, so the values last read apply to the whole
    // piece.
    Matrix4 matrix = object.matrix;
    matrix.m[0] *= horizontalScale;
    matrix.Translate(0, rise, 0);
    FinishText(matrix);
}
