/*
 * Draws a fixed page in squares of 40 units, so that ports can be compared by drawing the same on
 * each. Squares walks through the grid and gives each square a fresh graphics state; the Draw
 * functions call its Next and then go on through page, which is the same object. DrawSamplePage
 * runs them in a fixed order and skips to y = 240 before the calibrated and alpha squares. Images,
 * servers and patterns end with the function that made them, so a port that records has to keep
 * what it needs.
 */
#include "Tests/Graphics/Lists/SamplePage.h"

namespace {

constexpr double kCell = 40;

// Begins the next of the page's squares, in a graphics state of its own.
class Squares {
public:
    // Saved here so that the restore with which Next begins has something to undo the first time
    // too.
    explicit Squares(const Page& page) : page(page) { PVXGSave(page); }
    ~Squares() { PVXGRestore(page); }

    const Page& Next()
    {
        constexpr int kColumns = kSampleWidth / int(kCell);
        PVXGRestore(page);
        PVXGSave(page);
        // Eight squares of 40 fill a row of 320 units: index 9 gives column 1 and row 1, so the
        // origin moves to (40, 40).
        PVXTranslate(page, ToFixed(index % kColumns * kCell), ToFixed(index / kColumns * kCell));
        ++index;
        return page;
    }
    // Jumps to 320 * 240 / 1600 = 48, the first square of row 6, which begins at y = 240. The
    // squares before it must number 48 at most, or the two parts would overlap.
    void LeavePrintedPart() { index = kSampleWidth * kSamplePrintedHeight / int(kCell * kCell); }

    const Page& page;

private:
    int index = 0;
};

void FillSquare(const Page& page)
{
    PVXFill(page.Rectangle(4, 4, 36, 36));
}

void DrawPaths(Squares& squares)
{
    const Page& page = squares.page;
    PVXFill(squares.Next().Color(0xC02020).Star(20, 20, 18, 5, 2));
    PVXEOFill(squares.Next().Color(0x20A020).Star(20, 20, 18, 5, 2));

    const PVXPoint offset = PointAt(2, 2), control = PointAt(40, 0), end = PointAt(36, 36);
    // PVXNewPath drops the rectangle again, so the fill shows just the path that follows. The
    // relative move goes from (2, 2) by (2, 2) to (4, 4), where the first curve starts.
    PVXNewPath(squares.Next().Rectangle(0, 0, 40, 40));
    PVXRMoveTo(page.M(2, 2), &offset);
    PVXCurveToV(page, &control, &end);
    PVXFill(page.C(20, 20, 0, 50, 4, 20));

    squares.Next().port->MoveToFloat(4, 4);
    page.port->LineToFloat(36, 4);
    page.port->CurveToFloat(20, 10, 20, 30, 36, 36);
    page.port->CurveToVFloat(10, 40, 4, 20);
    PVXFill(page);

    // The hint terms lie straight behind their point, whose second value is their number: one for
    // a, fifty for b and none for c.
    const struct {
        PVXHintedPoint point;
        PVXHintTerm terms[50];
    } a = {{PointAt(2, 2), 1}, {{0, ToFixed(2), ToFixed(2), 0}}}, b = {{PointAt(36, 4), 50}, {}},
      c = {{PointAt(36, 36), 0}, {}};
    PVXHintedMoveTo(squares.Next(), &a.point);
    PVXHintedLineTo(page, &c.point);
    PVXHintedCurveTo(page, &b.point, &b.point, &a.point);
    PVXFill(page);
}

void DrawStrokes(Squares& squares)
{
    const Page& page = squares.page;
    for (const int32_t kind : {0, 1, 2}) {
        PVXSetLineCap(squares.Next().Width(8), kind);
        PVXSetLineJoin(page, kind);
        PVXStroke(page.M(8, 32).L(20, 10).L(32, 32));
    }
    // A limit of 1 cuts off the corners of the rectangle, since a right angle has a miter ratio of
    // about 1.41.
    PVXSetMiterLimit(squares.Next().Width(8), kFixedOne);
    PVXStroke(page.Rectangle(8, 8, 32, 32));
    PVXStroke(squares.Next().Width(6).Dashes({9, 5, 9, 5, 9, 5, 9, 5, 9, 5, 9, 5}, 2).Ellipse(20, 20, 15, 15));
    // The scale acts on the pen as well as the path: width 2 becomes 8 across and 4 down, and the
    // centre (5, 10) lands on (20, 20).
    PVXScale(squares.Next(), ToFixed(4), ToFixed(2));
    PVXStroke(page.Width(2).Ellipse(5, 10, 3, 7));
    const PVXFixedMatrix turned = Turned(30, 2, 17, 4);
    PVXConcat(squares.Next(), &turned, false);
    PVXStroke(page.Width(2).Rectangle(0, 0, 10, 10));
    const PVXFloatMatrix slanted = {1, 0, 0.5f, 1, 0, 0};
    squares.Next().port->ConcatFloat(&slanted);
    page.port->TranslateFloat(2, 4);
    page.port->ScaleFloat(0.5f, 0.75f);
    FillSquare(page);
}

void DrawClips(Squares& squares)
{
    for (const auto clip : {PVXClip, PVXEOClip, PVXStrokePathClip}) {
        clip(squares.Next().Width(4).Star(20, 20, 18, 5, 2));
        // Without this, whatever the clip leaves of the star in the path would be filled along
        // with the rectangle.
        PVXNewPath(squares.page);
        PVXFill(squares.page.Color(0x2040C0).Rectangle(0, 10, 40, 40));
    }
}

void DrawColors(Squares& squares)
{
    const Page& page = squares.page;
    PVXSetGray(squares.Next(), kFixedHalf);
    FillSquare(page);
    PVXSetCMYKColor(squares.Next(), kFixedOne, kFixedHalf, 0, 0);
    PVXSetOverPrint(page, 1);
    FillSquare(page);
    PVXSetLabColor(squares.Next(), ToFixed(60), ToFixed(50), ToFixed(-30));
    FillSquare(page);
    const std::string name = "Sea (deep) \\ " + std::string(700, 'x');
    const PVXColor ink = {name.c_str(), kFixedHalf, kPVXCMYK, 0, {kFixedOne, 0, kFixedOne, 0}, 0};
    PVXSetColor(squares.Next(), &ink);
    FillSquare(page);
    const PVXColor halfBlack = {nullptr, kFixedHalf, kPVXRGB, 0, {}, kFixedOne};
    PVXSetColorAlpha(squares.Next(), &halfBlack);
    FillSquare(page);
}

// Begins from 7 on each call, so the page has the same bytes each time it is drawn. The product
// wraps modulo 2^32, and the top byte is taken because the low bits of such a sequence repeat
// soon.
void FillWithNoise(Pixels& image)
{
    uint32_t random = 7;
    for (uint8_t& byte : image.bytes)
        byte = uint8_t((random = random * 1664525 + 1013904223) >> 24);
}

void DrawImages(Squares& squares)
{
    const Fixed inverse[] = {kFixedOne, 0, kFixedOne, 0, kFixedOne, 0, kFixedOne, 0};
    const uint8_t table[] = {0, 255, 0, 0, 0, 0, 200, 0, 0, 0, 0, 255, 0, 255, 255, 0};
    const struct {
        uint32_t colorSpace;
        int bits;
        uint32_t flags = 0;
        bool isInverse = false, isIndexed = false;
    } formats[] = {{kPVXGray, 1},
                   {kPVXGray, 4},
                   {kPVXGray, 8, 0, true},
                   {kPVXRGB, 3},
                   {kPVXRGB, 12},
                   {kPVXRGB, 16},
                   {kPVXRGB, 24},
                   {kPVXRGB, 24, 0, true},
                   {kPVXRGB | kPVXLittleEndian, 32},
                   {kPVXRGB, 2, 0, false, true},
                   {kPVXCMYK, 4},
                   {kPVXCMYK, 16},
                   {kPVXCMYK, 32},
                   {kPVXGray, 1, kPVXImageMask},
                   {kPVXGray, 1, kPVXImageMask, true}};
    // Takes the bounds set below into the square: x runs from 2 * 6 - 8 = 4 to 7 * 6 - 8 = 34, y
    // from 1 * 8 - 4 = 4 to 5 * 8 - 4 = 36.
    const PVXFixedMatrix place = MatrixOf(6, 0, 0, 8, -8, -4);
    for (const auto& format : formats) {
        Pixels image(5, 4, format.colorSpace, format.bits);
        FillWithNoise(image);
        image.record.bounds = {2, 1, 7, 5};
        image.record.decode = format.isInverse ? inverse : nullptr;
        image.record.colorCount = format.isIndexed ? 4 : 0;
        image.record.colorTable = table;
        PVXImage(squares.Next().Color(0xE08000), &image.record, &place, format.flags);
    }
}

void DrawText(Squares& squares, const FakeFont& font)
{
    const Page& page = squares.page;
    const std::string first = "A", second = "X";
    const Fixed extras[] = {1};
    PVXShowRecord one = font.Text(first, 3, 2, 26), two = font.Text(second, 2, 2, 8),
                  large = font.Text(first, 5, 6, 38);
    // Chains the two records, so that one show call draws both; large stays a record of its own.
    one.next = &two;
    two.flags = kPVXShowRelative;
    two.extras = extras;
    two.extraCount = 1;
    PVXShow(squares.Next().Color(0x800080), &one, kPVXShowFill);
    PVXShow(squares.Next().Width(2), &large, kPVXShowStroke);
    for (const PVXShowRecord* text : {&large, &one}) {
        PVXShow(squares.Next(), text, kPVXShowClip);
        PVXFill(page.Color(0x00A0A0).Ellipse(20, 20, 20, 14));
    }
}

void DrawPatterns(Page& page, Squares& squares, const FakeFont& font)
{
    PVXPort* const colored = NewSamplePattern(page);
    PVXPort* const uncolored = NewSamplePattern(page, kPVXPatternUncolored);
    // Either pattern can be null when memory has run out, and then no square is taken.
    if (colored && uncolored) {
        const PVXFloatMatrix doubled = {2, 0, 0, 2, 0, 0};
        PVXSetPattern(squares.Next(), colored, &kIdentityFixedMatrix, false);
        PVXFill(page.Ellipse(20, 20, 18, 18));
        // The last argument tells the kind of matrix: true for this float matrix, false for the
        // fixed ones.
        PVXSetPattern(squares.Next().Color(0x008000), uncolored, &doubled, true);
        FillSquare(page);
        PVXSetPattern(squares.Next(), colored, &kIdentityFixedMatrix, false);
        PVXStroke(page.Width(12).Rectangle(8, 8, 32, 32));
        const std::string letter = "E";
        const PVXShowRecord text = font.Text(letter, 5, 6, 38);
        PVXSetPattern(squares.Next(), colored, &kIdentityFixedMatrix, false);
        PVXShow(page, &text, kPVXShowFill);
    }
    for (PVXPort* pattern : {colored, uncolored})
        if (pattern)
            PVXDeletePort(pattern);
}

void DrawCalibrated(Squares& squares)
{
    const Page& page = squares.Next();
    PVXGrayCalibration gray;
    PVXRGBCalibration rgb;
    MakeGrayCalibration(nullptr, &gray);
    MakeRGBCalibration(nullptr, &rgb);
    gray.gamma = rgb.gamma[0] = 3 * kFixedOne;
    PVXSetGrayCalibration(page, &gray);
    PVXSetRGBCalibration(page, &rgb);
    PVXSetCMYKCalibration(page, nullptr);
    PVXSetLabCalibration(page, nullptr);
    PVXSetCalGray(page, kFixedHalf);
    PVXFill(page.Rectangle(2, 4, 14, 36));
    PVXSetCalRGBColor(page, kFixedHalf, kFixedHalf, 0);
    PVXFill(page.Rectangle(14, 4, 26, 36));
    PVXSetCalCMYKColor(page, kFixedHalf, 0, 0, 0);
    PVXFill(page.Rectangle(26, 4, 38, 36));
}

void DrawAlpha(Squares& squares)
{
    const Page& page = squares.page;
    Pixels colors(8, 8, kPVXRGB, 24), mask(8, 8, kPVXGray, 8);
    FillWithNoise(colors);
    FillWithNoise(mask);
    const Fixed inverse[] = {kFixedOne, 0};
    const PVXFixedMatrix place = MatrixOf(4, 0, 0, 4, 4, 4);
    PVXClipAlpha(squares.Next().Opacity(0.5), &kFixedHalf);
    FillSquare(page);
    mask.record.decode = inverse;
    PVXClipAlphaImage(squares.Next(), &mask.record, &place, 0);
    FillSquare(page);

    PVXMatrix matrix;
    PVXSetPVXMatrix(matrix, place);
    PVXServer* const paint = PVXGetImageServer(page.memory, &colors.record, &matrix, 0);
    PVXServer* const alpha = PVXGetImageServer(page.memory, &mask.record, &matrix, 0);
    // The servers were made from colors and mask, which end with this function, while a port that
    // records may hold the servers longer. So they are detached before a port gets them.
    for (PVXServer* server : {paint, alpha})
        if (server)
            server->Detach(server->data);
    PVXSetColorServer(squares.Next(), paint);
    PVXSetAlphaServer(page, alpha);
    FillSquare(page);
    PVXClipAlphaServer(squares.Next(), alpha);
    PVXFill(page.Rectangle(4, 4, 20, 36));
    // Takes the alpha clip away within the same square: the left strip is masked, the right one is
    // not.
    page.port->PopClipAlphaServer();
    PVXFill(page.Rectangle(24, 4, 36, 36));
    for (PVXServer* server : {paint, alpha})
        if (server)
            server->Release(server);

    colors.record.alphaBase = mask.record.base;
    colors.record.alphaRowBytes = mask.record.rowBytes;
    colors.record.alphaBits = 8;
    colors.record.alphaDecode = inverse;
    PVXImageAlpha(squares.Next(), &colors.record, &place, 0);

    // The square begun next is number 54, counted from 0. Both 54 % 8 and 54 / 8 are 6, and 6 * 40
    // = 240 is the corner of this rectangle, which is given in coordinates of the whole page.
    const PVXRect group = {ToFixed(240), ToFixed(240), ToFixed(320), ToFixed(300)};
    PVXStartTransparencyGroup(squares.Next().Opacity(0.5), &group);
    PVXFill(page.Color(0xFF0000).Ellipse(265, 265, 20, 20));
    PVXFill(page.Color(0x0000FF).Ellipse(290, 275, 20, 20));
    PVXGRestore(page);
}

} // namespace

PVXPort* NewSamplePattern(Page& page, uint32_t flags, double step)
{
    const PVXRect bounds = {0, 0, ToFixed(8), ToFixed(8)};
    const PVXPoint steps = PointAt(step, step);
    PVXPort* const pattern = PVXNewPatternPort(page.memory, &bounds, &steps, flags);
    if (!pattern)
        return nullptr;
    const Detour detour(page, pattern);
    PVXFill(page.Color(0xFF0000).Rectangle(0, 0, 4, 4));
    // A line of width 2 along y = 7 covers y from 6 to 8, which leaves the cell bare between y = 4
    // and y = 6.
    PVXStroke(page.Color(0x0000FF).Width(2).M(0, 7).L(8, 7));
    return pattern;
}

void DrawSamplePage(Page& page, const FakeFont& font)
{
    PVXAddComment(page, 1, "sample", 6);
    Squares squares(page);
    DrawPaths(squares);
    DrawStrokes(squares);
    DrawClips(squares);
    DrawColors(squares);
    DrawImages(squares);
    DrawText(squares, font);
    DrawPatterns(page, squares, font);
    squares.LeavePrintedPart();
    DrawCalibrated(squares);
    DrawAlpha(squares);
}
