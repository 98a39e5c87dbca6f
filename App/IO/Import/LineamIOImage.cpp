#include "App/Art/Picture/RasterData.h"
#include "App/Art/UserInterface.h"
#include "App/IO/Import/LineamIO.h"

namespace {

constexpr int32_t kLongestSide = 1 << 24; // a float still counts the pixels
constexpr int32_t kMostBits = 16;         // of a sample
constexpr int32_t kColorPixelSize = 4;

// How a file says that its picture is stored.
struct ImageForm {
    RasterColourMode Mode() const { return channels == 3 ? kRasterRGB : channels == 4 ? kRasterCMYK : kRasterGray; }
    int32_t PixelSize() const { return Mode() == kRasterGray ? 1 : kColorPixelSize; }

    // The hexadecimal digits of its samples, which follow each other without regard to rows. None for a form that no
    // picture has.
    std::optional<int64_t> CountDigits() const
    {
        const auto pixels = CheckedProduct({width, height}, INT32_MAX / kColorPixelSize);
        if (!pixels || std::max(width, height) > kLongestSide || !CheckedProduct({bits}, kMostBits) ||
            !CheckedProduct({channels}, kColorPixelSize))
            return std::nullopt;
        return *pixels * channels * bits / 4;
    }

    // Those that the file declares, where they lie within the pixels.
    Rect2D Bounds() const
    {
        const bool fits = declared.left >= 0 && declared.left < declared.right && declared.right <= width &&
                          declared.top >= 0 && declared.top < declared.bottom && declared.bottom <= height;
        const IntRect bounds = fits ? declared : IntRect{0, 0, width, height};
        return Rect2D(bounds.left, bounds.top, bounds.right, bounds.bottom);
    }

    IntRect declared;
    int32_t width = 0;
    int32_t height = 0;
    int32_t bits = 0;
    int32_t channels = 0;
    bool isMask = false;
};

ImageForm PopImageForm(Operands& operands)
{
    ImageForm form;
    form.isMask = operands.PopInt() != 0;
    operands.Drop(3); // alpha channels, a reserved number, the encoding
    for (int32_t* const field : {&form.channels, &form.bits, &form.height, &form.width, &form.declared.bottom,
                                 &form.declared.right, &form.declared.top, &form.declared.left})
        *field = operands.PopInt();
    return form;
}

// Whatever is no digit is taken for a small letter.
int DigitValue(char digit)
{
    constexpr int kTen = 10;
    if (IsOfClass(digit, kDecimalDigit))
        return digit - '0';
    return static_cast<uint8_t>(digit + kTen - (digit >= 'A' && digit <= 'F' ? 'A' : 'a'));
}

// Each line begins with the percent sign that hides it from PostScript. False when the input ends first.
bool ReadHexLines(TextScanner& scanner, int64_t digits, std::vector<uint8_t>& bytes)
{
    std::string line;
    while (digits > 0) {
        if (!scanner.ReadLine(line))
            return false;
        for (std::size_t i = 1; i < line.size(); i += 2)
            bytes.push_back(static_cast<uint8_t>(DigitValue(line[i]) << 4 | DigitValue(line[i + 1])));
        digits -= std::max<int64_t>(std::ssize(line) - 1, 0);
    }
    return true;
}

// From 0 to 255, whatever its bits. What the file lacks is 0.
uint8_t SampleAt(const std::vector<uint8_t>& bytes, std::size_t index, int32_t bits)
{
    const auto byteAt = [&bytes](std::size_t place) -> uint32_t { return place < bytes.size() ? bytes[place] : 0; };
    const std::size_t place = index * bits;
    const int32_t kept = std::min(bits, 8);
    const uint32_t largest = (1u << kept) - 1;
    const uint32_t sample = (byteAt(place / 8) << 8 | byteAt(place / 8 + 1)) >> (16 - kept - place % 8) & largest;
    return static_cast<uint8_t>(kept == 8 ? sample : sample * UINT8_MAX / largest);
}

// False without memory.
bool StorePixels(RasterData& image, const ImageForm& form, const std::vector<uint8_t>& bytes)
{
    const std::size_t count = static_cast<std::size_t>(form.width) * form.height;
    const int32_t size = form.PixelSize();
    image.pixels = static_cast<uint8_t*>(AllocateBlock(count * size));
    if (!image.pixels)
        return false;
    image.bounds = form.Bounds();
    image.rowBytes = form.width * size;
    image.colourMode = form.Mode();
    image.bitsPerPixel = static_cast<int16_t>(8 * size);

    const int32_t unused = form.Mode() == kRasterRGB ? 1 : 0; // bytes at the front of a pixel
    uint8_t* next = image.pixels;
    for (std::size_t pixel = 0; pixel < count; ++pixel) {
        next = std::fill_n(next, unused, 0);
        for (int32_t channel = 0; channel < size - unused; ++channel)
            *next++ = SampleAt(bytes, pixel * form.channels + channel, form.bits);
    }
    return true;
}

// The matrix is that of the file, which takes pixels to the page.
bool MakePicture(RasterArt& picture, const ImageForm& form, const std::vector<uint8_t>& bytes, const Matrix4& matrix)
{
    std::unique_ptr<RasterData> image(new RasterData);
    if (!image || !StorePixels(*image, form, bytes) || picture.SetRectangle(0, -1, 1, 0))
        return false;
    picture.RegisterRaster(image.get());
    image.release()->Release();
    if (form.isMask)
        picture.SetFlags(kArtMask);
    Matrix4 toPixels;
    toPixels.Scale(form.width, form.height, 1);
    picture.Transform(toPixels * matrix, false);
    return true;
}

} // namespace

bool LineamIO::ReadImageOperator(int token)
{
    if (token == kLMBeginRaster) {
        openImage.reset(new RasterArt);
        NoteMemory(openImage != nullptr);
        GiveState(openImage.get());
    } else if (token == kLMResolution && openImage)
        openImage->resolution = std::max(scanner->ReadInt(), 1);
    else if (token == kLMImage)
        ReadImage();
    else if (token == kLMEndRaster)
        EndImage();
    else if (token == kLMPictureStroke)
        isPictureStroke = true;
    else
        return false;
    return true;
}

// Samples that are not read here pass as comments. Memory is taken once they have all come. Where the comments around a
// picture are missing, so are its samples.
void LineamIO::ReadImage()
{
    const ImageForm form = PopImageForm(operands);
    if (!openImage)
        scanner->status |= kReadCutShort;
    const std::optional<int64_t> digits = form.CountDigits();
    if (!openImage || !openImage->path.segments.IsEmpty() || !digits)
        return;
    std::vector<uint8_t> bytes;
    if (ReadHexLines(*scanner, *digits, bytes))
        NoteMemory(MakePicture(*openImage, form, bytes, operands.TakeBracketedMatrix()));
    userInterface->SpinBusyCursor();
}

// The operator behind the picture paints nothing.
void LineamIO::EndImage()
{
    std::unique_ptr<RasterArt> picture = std::move(openImage);
    if (!picture)
        return;
    GiveDefaultName(*picture, kNameOfPicture);
    endedImage = picture.get();
    if (picture->raster)
        Place(std::move(picture));
    SkipTo({kLMFill, kLMCloseFill, kLMFillStroke, kLMCloseFillStroke, kLMNoPaint});
}

// Files have it as a path behind the picture, which other programs know too.
bool LineamIO::GiveStrokeToPicture(const ArtPath* path)
{
    const bool isMarked = std::exchange(isPictureStroke, false);
    Art* const picture = isMarked && path ? LastPlaced() : nullptr;
    if (!picture || picture != endedImage) // without its pixels it was not placed
        return false;
    picture->SetAttrIndex(table, path->GetAttrIndex(), false);
    return true;
}
