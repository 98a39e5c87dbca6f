#pragma once

#include "App/Document/Export/ExportQuestions.h"

#include <string>

// The size of a picture as the user edits it: in pixels or as a length, with its sides in the proportion that was
// proposed. Values that are not above 0 change nothing. A proposal that no picture can have is made smaller.
class RasterSize {
public:
    enum Side { kWidth, kHeight };
    enum SizeUnit { kPixels = 1, kInches, kCentimetres };
    enum ResolutionUnit { kPerInch = 1, kPerCentimetre };

    struct Limits {
        double low, high;
    };

    explicit RasterSize(const PictureSize& proposal);

    double Length(Side side, SizeUnit unit) const { return pixels[side] / PixelsPer(unit); }
    void SetLength(Side side, double value, SizeUnit unit);
    Limits LengthLimits(SizeUnit unit) const; // as two decimals can show them

    double Resolution(ResolutionUnit unit) const { return PixelsPer(unit == kPerInch ? kInches : kCentimetres); }
    void SetResolution(double value, ResolutionUnit unit); // the lengths stay, and the pixels follow
    static Limits ResolutionLimits(ResolutionUnit unit);

    bool HasPossibleSides() const;
    bool FitsPicture() const; // each side may be possible, and both together too much
    std::string MemoryText(int32_t bytesPerPixel) const;
    PictureSize Rounded() const;

    bool keepsProportions = true;

private:
    double PixelsPer(SizeUnit unit) const;

    double proposed[2];
    double pixels[2];
    double pixelsPerInch;
};
