/*
 * Reads run sets pixel by pixel, as a slow but simple measure for the code under test. HasPixel is
 * the base: the text and the painting are made from it, and pieces are counted in the text.
 * RowFault instead checks the stored form, which can be wrong even where the pixels are right.
 */
#include "Tests/Graphics/Raster/RunPixels.h"

#include <algorithm>
#include <vector>

bool HasPixel(const PVXRunArray& runs, int32_t x, int32_t y)
{
    const PVXRect16& b = runs.bounds;
    if (x < b.x0 || x >= b.x1 || y < b.y0 || y >= b.y1)
        return false;
    if (runs.IsRectangle())
        return true;
    // The extent is the bytes in a row, and the leftmost pixel is the highest bit. Column 10 is in
    // byte 1, shifted down by 5.
    if (runs.kind == kBitmapRuns)
        return runs.Bits()[(y - b.y0) * runs.extent + (x - b.x0) / 8] >> (7 - (x - b.x0) % 8) & 1;
    const int16_t* row = runs.SpanRows();
    // Rows differ in length, so the way to a row leads through those above it. A row is its number
    // of pairs, then the pairs, each with its end exclusive.
    for (int32_t i = b.y0; i < y; ++i)
        row = NextRunRow(row);
    for (const int16_t* pair = row + 1; pair < NextRunRow(row); pair += 2) {
        if (x >= pair[0] && x < pair[1])
            return true;
    }
    return false;
}

std::string RowFault(const PVXRunArray& runs)
{
    if (runs.kind != kSpanRuns || runs.IsRectangle())
        return "";
    const auto fault = [](const char* what, int32_t y) { return std::string(what) + " in row " + std::to_string(y); };
    int32_t left = INT32_MAX, right = INT32_MIN, most = 0;
    const int16_t* row = runs.SpanRows();
    for (int32_t y = runs.bounds.y0; y < runs.bounds.y1; ++y, row = NextRunRow(row)) {
        // A row without pixels may occur inside a set, but at the top or bottom it would mean that
        // the bounds are too large.
        if (row[0] == 0 && (y == runs.bounds.y0 || y == runs.bounds.y1 - 1))
            return fault("no pixel", y);
        for (const int16_t* pair = row + 1; pair < NextRunRow(row); pair += 2) {
            if (pair[0] >= pair[1])
                return fault("empty span", y);
            // Spans that touch must be one: 3 to 5 followed by 5 to 8 is a fault.
            if (pair > row + 1 && pair[0] <= pair[-1])
                return fault("no gap between spans", y);
            left = std::min<int32_t>(left, pair[0]);
            right = std::max<int32_t>(right, pair[1]);
        }
        most = std::max<int32_t>(most, row[0]);
    }
    if (left != runs.bounds.x0 || right != runs.bounds.x1)
        return "loose bounds";
    if (most != runs.extent)
        return "wrong most pairs";
    // After the loop row points just past the last row, which is where the size must end.
    if (reinterpret_cast<const char*>(row) - reinterpret_cast<const char*>(&runs) != runs.size)
        return "wrong size";
    return "";
}

std::string PixelsOf(const PVXRunArray& runs, const PVXRect16& part)
{
    std::string text;
    for (int32_t y = part.y0; y < part.y1; ++y) {
        for (int32_t x = part.x0; x < part.x1; ++x)
            text += HasPixel(runs, x, y) ? '#' : '.';
        text += '\n';
    }
    return text;
}

int CountPieces(std::string pixels)
{
    // A line takes width + 1 characters. The line break also keeps a step left or right from
    // running into the neighboring line unnoticed, as it is never '#'.
    const int width = int(pixels.find('\n'));
    int pieces = 0;
    std::vector<size_t> open;
    for (size_t i = 0; i < pixels.size(); ++i) {
        if (pixels[i] != '#')
            continue;
        ++pieces;
        open.push_back(i);
        while (!open.empty()) {
            const int at = int(open.back());
            open.pop_back();
            for (const int line : {-width - 1, 0, width + 1}) {
                for (int x = -1; x <= 1; ++x) {
                    // A place before the start turns into a huge number and fails the same test as
                    // one past the end.
                    const size_t near = size_t(at + line + x);
                    if (near < pixels.size() && pixels[near] == '#') {
                        // Marked when found, so that no pixel is put on the stack twice by its
                        // neighbors; the text is a copy and may be changed.
                        pixels[near] = '+';
                        open.push_back(near);
                    }
                }
            }
        }
    }
    return pieces;
}

void PaintRuns(PngImage& image, const PVXRunArray& runs, uint32_t color)
{
    for (int y = std::max<int>(0, runs.bounds.y0); y < std::min<int>(image.height, runs.bounds.y1); ++y) {
        for (int x = std::max<int>(0, runs.bounds.x0); x < std::min<int>(image.width, runs.bounds.x1); ++x) {
            if (HasPixel(runs, x, y))
                image.At(x, y) = color;
        }
    }
}
