/*
 * Gathers colours, patterns and stroke settings in one current attribute and gives art the index
 * of a matching entry in the attribute table. Changes go through ChangePaint, which forgets the
 * entries registered for the earlier state. RegisterAttribute adds an entry when art needs one and
 * reuses it until the next change, and GivePaint then puts the index on the art, so it has to come
 * second. Names of custom colours and patterns are taken from lastString, which must have been
 * read before the operator.
 */
#include "App/IO/Import/LineamIO.h"

// --- Colours

bool LineamIO::ReadColorOperator(int token)
{
    switch (token) {
    case kLMFillProcess:
    case kLMFillGray:
    case kLMFillCustom:
    case kLMFillRGB:
    case kLMFillCustomRGB:
        // AssignFrom returns non-zero when it fails, hence the negation.
        NoteMemory(!ChangePaint().fillColor.AssignFrom(PopColor(token)));
        return true;
    case kLMStrokeProcess:
    case kLMStrokeGray:
        hasStrokeColor = true;
        [[fallthrough]];
    case kLMStrokeCustom:
    case kLMStrokeRGB:
    case kLMStrokeCustomRGB:
        NoteMemory(!ChangePaint().strokeColor.AssignFrom(PopColor(token)));
        return true;
    default:
        return false;
    }
}

static ColorValue PopProcess(Operands& operands)
{
    const auto [c, m, y, k] = operands.Pop<4>();
    return ColorValue::Process(c, m, y, k);
}

static ColorValue PopRGB(Operands& operands)
{
    const auto [red, green, blue] = operands.Pop<3>();
    ColorValue color;
    color.SetRGB(red, green, blue);
    return color;
}

ColorValue LineamIO::PopColor(int token)
{
    if (token == kLMFillGray || token == kLMStrokeGray)
        return ColorValue::Gray(operands.Pop());
    if (token == kLMFillProcess || token == kLMStrokeProcess)
        return PopProcess(operands);
    if (token == kLMFillRGB || token == kLMStrokeRGB)
        return PopRGB(operands);

    const bool isRGB = token == kLMFillCustomRGB || token == kLMStrokeCustomRGB;
    if (isRGB)
        operands.Pop(); // says so again
    // This number was written last, behind the inks, and has to come off before them.
    const float lightness = operands.Pop();
    ColorValue color = isRGB ? PopRGB(operands) : PopProcess(operands);
    color.ToProcess(); // white and black have become grays, whose level is no ink
    MakeCustom(color, lastString.c_str());
    // MakeCustom sets the tint to 1 and stores a copy, so the tint of this use is set only
    // afterwards and the stored colour stays at full strength. A lightness of 0.3 gives a tint of
    // 0.7.
    color.tint = 1 - lightness;
    return color;
}

// The name may be empty. The colour joins those that were read.
void LineamIO::MakeCustom(ColorValue& color, const char* name)
{
    color.kind = kColorCustom;
    color.tint = 1;
    NoteMemory(!color.SetName(name));
    // The copy is made once kind, tint and name are set, since the stored entry needs all three.
    if (ColorValue* const entry = color.Clone(); NoteMemory(entry != nullptr))
        readColors.Add(entry, true);
}

int LineamIO::ReadCustomColors()
{
    // Reads at least one colour, four inks and a name, and goes on while a continuation follows.
    // The token that ends the list has been taken from the scanner, so it is returned for the
    // caller to handle.
    int token;
    do {
        ColorValue color;
        for (float* const ink : {&color.c, &color.m, &color.y, &color.k})
            *ink = scanner->ReadFloat();
        // At the end of the input the inks have no name behind them, and no colour is made. The
        // string @NULL stands for an empty name.
        if (NextTokenInside() != kTokenEnd)
            MakeCustom(color, scanner->Token() == "@NULL" ? "" : scanner->Token().data());
        token = scanner->NextToken();
    } while (token == kLMContinuation);
    return token;
}

// --- Patterns

bool LineamIO::ReadPatternOperator(int token)
{
    if (token != kLMFillPattern && token != kLMStrokePattern)
        return false;
    scanner->status |= kReadPatterns;
    ApplyPatternPaint(token == kLMStrokePattern);
    return true;
}

void LineamIO::ApplyPatternPaint(bool isStroke)
{
    constexpr float kStandInGray = 0.8f; // where the pattern can't be shown
    operands.Drop(5);                    // its angle, reflection and shear
    const Point2D scale = operands.PopPoint();
    const Point2D offset = operands.PopPoint();
    // A name that was not defined leaves the current paint as it was.
    const auto found = patterns.find(lastString);
    if (found == patterns.end())
        return;
    Pattern& pattern = *found->second;
    pattern.tileMatrix = operands.TakeBracketedMatrix();
    pattern.tileMatrix.Translate(offset.x, offset.y, 0);
    pattern.tileMatrix.Scale(scale.x, scale.y, 1);

    ColorValue& color = isStroke ? ChangePaint().strokeColor : ChangePaint().fillColor;
    // This replaces the whole colour, so the pattern has to be set after it.
    color = ColorValue::Gray(kStandInGray);
    color.SetPattern(&pattern);
    if (isStroke)
        hasStrokeColor = true;
    else
        NoteMemory(!color.SetName(pattern.name));
}

// --- Strokes

bool LineamIO::ReadStrokeOperator(int token)
{
    if (token == kLMLineWidth)
        ReadLineWidth();
    else if (token == kLMDash)
        ReadDash();
    else if (token == kLMLineCap)
        ChangePaint().lineCap = operands.PopInt();
    else if (token == kLMLineJoin)
        ChangePaint().lineJoin = operands.PopInt();
    else if (token == kLMMiterLimit)
        ChangePaint().miterLimit = operands.Pop();
    else if (token == kLMFlatness)
        ChangePaint().flatness = operands.Pop();
    else
        return false;
    return true;
}

void LineamIO::ReadLineWidth()
{
    ChangePaint().lineWidth = operands.Pop();
    // ChangePaint returns this same attribute, so the width tested is the one just read. A width
    // of exactly 1 is not noted.
    if (attribute.lineWidth > 1)
        scanner->status |= kReadWideStrokes;
}

void LineamIO::ReadDash()
{
    constexpr std::size_t kMost = PaintAttribute::kMostDashes;
    if (operands.BracketedCount() > kMost)
        scanner->status |= kReadDashes;
    // A longer dash is noted in the status above, and no more than kMost of its lengths are passed
    // on.
    const auto count = static_cast<int32_t>(std::min(operands.BracketedCount(), kMost));
    ChangePaint().SetDash(operands.Pop(), operands.TakeBracketed<kMost>().data(), count);
}

// --- Attributes

PaintAttribute& LineamIO::ChangePaint()
{
    // Entries in the table are shared by art, so a change must lead to a new entry. Writing to the
    // attribute without this call would give later art the old paint.
    registered = {};
    return attribute;
}

void LineamIO::ReadAttributeIndex()
{
    const int32_t index = operands.PopInt();
    // An index outside the table falls back to entry 0.
    attributeIndex = index >= 0 && index < table->Count() ? index : 0;
    // While this is set, RegisterAttribute leaves the given index alone.
    isIndexGiven = true;
}

// Art gets an attribute that has only the colours that it is painted with.
void LineamIO::RegisterAttribute(uint32_t paintFlags)
{
    if (isIndexGiven)
        return;
    // One attribute can have an entry for each way of painting: art that is only filled and art
    // that is only stroked get different ones.
    std::optional<int32_t>& index = registered[paintFlags];
    if (!index) {
        const ColorValue none;
        const int32_t added =
            table->AddFromTemplate(paintFlags & kArtFilled ? attribute.fillColor : none,
                                   paintFlags & kArtStroked ? attribute.strokeColor : none, attribute);
        // After a failure attributeIndex keeps its former value, and the next call tries again
        // because nothing was remembered.
        if (!NoteMemory(added != PaintAttributeTable::kNoIndex))
            return;
        index = added;
    }
    attributeIndex = *index;
}

// An attribute that the file names may have a colour that this art was not painted with.
void LineamIO::GivePaint(Art& art, uint32_t paintFlags)
{
    art.SetAttrIndex(table, attributeIndex, false);
    // Art that is only filled, with an attribute that also has a stroke colour, has the stroke bit
    // left over here and loses it. This has to follow SetAttrIndex, which brings in the
    // attribute's paint.
    if (const uint32_t unwanted = art.flags & kArtPainted & ~paintFlags)
        art.ClearFlagsDeep(unwanted);
}
