/*
 * Keeps the gradients of the setup by name and paints each use of one as a raster picture in a
 * group clipped by the filled shape. ReadGradientDefinition stores the ramps, and
 * ReadGradientOperator takes a fill through its begin, geometry and end operators. The state
 * between these is gradientShape, a copy of the mask: while it is set, a clip group is open that
 * EndGradientFill has to close.
 */
#include "App/IO/Import/LineamIO.h"

// --- Definitions

void LineamIO::ReadGradientDefinition()
{
    SkipTo({kTokenString});
    const std::string name(scanner->Token());
    ReadNumbersUpTo(kLMGradientDefinition);
    // Operands come off from the last one written, so the order of these calls is the reverse of
    // that in the file.
    const int32_t stopCount = operands.PopInt();
    GradientDef gradient;
    gradient.isRadial = operands.PopInt() != 0;
    scanner->input.Repeat(stopCount, [&](int32_t) {
        ReadNumbersUpTo(kLMGradientStop);
        gradient.stops.push_back(PopGradientStop());
    });
    if (!gradient.isRadial) // the file lists these from the end of the ramp
        std::ranges::reverse(gradient.stops);
    // A later definition with the same name replaces the earlier one.
    gradients.insert_or_assign(name, std::move(gradient));
}

GradientStop LineamIO::PopGradientStop()
{
    enum Style { kGray, kProcess, kWithRGB, kCustom, kCustomWithRGB };
    constexpr std::size_t kNumbersBehindInks[] = {0, 0, 3, 1, 5}; // by the style

    GradientStop stop;
    stop.rampPoint = std::clamp(operands.PopInt(), 0, GradientDef::kWholeRamp);
    stop.midpoint = operands.PopInt();
    const int32_t style = operands.PopInt();
    // A gray level counts light and an ink counts cover, so a level of 0.25 becomes 0.75 of black.
    if (style == kGray)
        stop.inks = {0, 0, 0, 1 - operands.Pop()};
    else if (style >= kProcess && style <= kCustomWithRGB) {
        // Style 4 has five numbers after its inks; once they are dropped, the next four are the
        // inks. An unknown style leaves the inks as they were set up.
        operands.Drop(kNumbersBehindInks[style]);
        stop.inks = operands.Pop<4>();
    }
    return stop;
}

// --- Fills. The shape becomes the mask of a clip group, which gets a picture of the gradient.

bool LineamIO::ReadGradientOperator(int token)
{
    if (token == kLMBeginGradientFill)
        BeginGradientFill();
    else if (token == kLMGradientGeometry)
        ReadGradientFill();
    else if (token == kLMEndGradientFill)
        EndGradientFill();
    else
        return false;
    return true;
}

void LineamIO::BeginGradientFill()
{
    // A fill whose end never came is closed first, or its group would stay open around this one.
    EndGradientFill();
    std::unique_ptr<Art> mask;
    // Inside a compound the current path is the last part, so it is painted into the compound
    // before the whole becomes the mask.
    if (currentPath && nesting.compounds > 0) {
        Paint(kLMFill);
        mask = EndCompound();
    } else
        mask = FinishPath(kLMNoPaint);
    if (mask) {
        mask->SetFlagsDeep(kArtMask);
        mask->ClearFlagsDeep(kArtPainted); // the first paths of a compound are painted like any others
        // The mask itself moves into the group below, while the picture and the stroke still need
        // its outline.
        gradientShape.reset(mask->Clone());
        NoteMemory(gradientShape != nullptr);
    }
    // Without a shape no group is opened, and the operators up to the end of the fill are passed
    // over.
    if (!gradientShape)
        return SkipTo({kLMEndGradientFill});
    BeginGroup(true);
    Place(std::move(mask));
}

void LineamIO::EndGradientFill()
{
    // Clearing the shape with the test makes a second call do nothing.
    if (std::exchange(gradientShape, nullptr))
        EndGroup();
}

void LineamIO::ReadGradientFill()
{
    constexpr int32_t kPaints = 1;
    const GradientPlace place = PopGradientPlace();
    // The number is popped before the shape is tested, so it leaves the operands in either case.
    const bool isPainted = operands.PopInt() == kPaints && gradientShape;
    // The copy is made while gradientShape still exists, and is placed after the group has closed,
    // where the mask can't clip it.
    std::unique_ptr<Art> stroke = isPainted ? CopyGradientStroke() : nullptr;

    bool isToBeFilled = isPainted;
    // The first fill operator makes the picture for the whole shape; further ones before the end
    // add nothing.
    for (int token = NextTokenInside(); token != kLMEndGradientFill && token != kTokenEnd; token = NextTokenInside())
        if ((token == kLMFill || token == kLMCloseFill || token == kLMCloseFillStroke) &&
            std::exchange(isToBeFilled, false))
            FillWithGradient(place);
    EndGradientFill();
    Place(std::move(stroke));
}

// The file's matrix is that of a space whose y runs down, and which has the page's origin at this point.
static Matrix4 ToPageSpace(Matrix4 matrix)
{
    constexpr float kOriginX = 4014;
    constexpr float kOriginY = 4716;
    float* const m = matrix.m;
    const float a = m[0], b = m[1], c = m[4], d = m[5];
    // A matrix that only shifts is returned as it is, its shift included.
    if (a == 1 && b == 0 && c == 0 && d == 1)
        return matrix;
    // With a = d = 2, b = c = 0 and a shift of (10, 20), the new shift is 10 + 4014 = 4024 and
    // -4716 - 20 = -4736.
    m[12] += kOriginY * c - kOriginX * (1 - a);
    m[13] = kOriginY * (1 - d) - kOriginX * b - m[13];
    m[1] = -b;
    m[4] = -c;
    return matrix;
}

GradientPlace LineamIO::PopGradientPlace()
{
    GradientPlace place;
    place.matrix = ToPageSpace(operands.PopMatrix());
    place.length = operands.Pop();
    place.angle = operands.Pop();
    place.origin = currentPoint = operands.PopPoint();
    return place;
}

// Null when the shape has no stroke.
std::unique_ptr<Art> LineamIO::CopyGradientStroke()
{
    if (!hasStrokeColor || attribute.lineWidth == 0)
        return nullptr;
    std::unique_ptr<Art> stroke(gradientShape->Clone());
    if (!NoteMemory(stroke != nullptr))
        return nullptr;
    // The copy was taken from a mask, and must not clip anything itself.
    stroke->ClearFlagsDeep(kArtMask);
    stroke->SetFlagsDeep(kArtBecomesOutline);
    RegisterAttribute(kArtStroked);
    GivePaint(*stroke, kArtStroked);
    return stroke;
}

void LineamIO::FillWithGradient(const GradientPlace& place)
{
    scanner->status |= kReadGradients;
    const auto found = gradients.find(lastString);
    const GradientDef* const gradient = found != gradients.end() ? &found->second : nullptr;
    bool failed = false;
    std::unique_ptr<RasterArt> picture = RasterizeGradient(*gradientShape, gradient, place, gradientBudget, failed);
    // A null picture alone is not counted as a lack of memory.
    NoteMemory(!failed);
    if (!picture)
        return;
    GiveDefaultName(*picture, kNameOfPicture);
    if (ArtComplex* const group = OpenContainer())
        group->SetFlags(kArtMadeCompound);
    Place(std::move(picture));
}
