/*
 * Writes pictures as PNG files without a compression library. The pixels become rows of bytes,
 * these are wrapped as stored, uncompressed blocks in a zlib stream, and each part goes into a
 * chunk with its checksum. The whole file is built in memory before it is opened for writing.
 */
#include "Tests/Graphics/Raster/PngWriter.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>

namespace {

using Bytes = std::vector<uint8_t>;

void Put32(Bytes& out, uint32_t value)
{
    // PNG wants the highest byte first.
    for (int shift = 24; shift >= 0; shift -= 8)
        out.push_back(uint8_t(value >> shift));
}

uint32_t Crc(const uint8_t* bytes, size_t count)
{
    uint32_t crc = ~0u;
    for (size_t i = 0; i < count; ++i) {
        crc ^= bytes[i];
        for (int bit = 0; bit < 8; ++bit)
            crc = (crc >> 1) ^ (crc & 1 ? 0xEDB88320 : 0);
    }
    return ~crc;
}

uint32_t Adler(const Bytes& bytes)
{
    uint32_t a = 1, b = 0;
    for (const uint8_t byte : bytes) {
        // Reduced at each byte, so both sums stay below 65521 and fit in 16 bits. A single zero
        // byte gives a = 1 and b = 1.
        a = (a + byte) % 65521;
        b = (b + a) % 65521;
    }
    return b << 16 | a;
}

void PutChunk(Bytes& out, const char* type, const Bytes& data)
{
    Put32(out, uint32_t(data.size()));
    // The checksum covers type and data but not the length, while the length counts the data
    // alone.
    const size_t start = out.size();
    out.insert(out.end(), type, type + 4);
    out.insert(out.end(), data.begin(), data.end());
    Put32(out, Crc(out.data() + start, out.size() - start));
}

// Deflate blocks that store their bytes as they are.
Bytes Stored(const Bytes& data)
{
    constexpr size_t kMostInBlock = 65535;
    Bytes out = {0x78, 0x01};
    for (size_t at = 0; at < data.size(); at += kMostInBlock) {
        const size_t size = std::min(kMostInBlock, data.size() - at);
        // Set only for the last block. 70000 bytes make a block of 65535 with 0 and one of 4465
        // with 1; the size follows low byte first, then its complement.
        out.push_back(at + size == data.size());
        out.push_back(uint8_t(size));
        out.push_back(uint8_t(size >> 8));
        out.push_back(uint8_t(~size));
        out.push_back(uint8_t(~size >> 8));
        out.insert(out.end(), data.begin() + long(at), data.begin() + long(at + size));
    }
    Put32(out, Adler(data));
    return out;
}

Bytes Rows(const PngImage& image, int zoom)
{
    Bytes rows;
    for (int y = 0; y < image.height * zoom; ++y) {
        rows.push_back(0); // no filter
        for (int x = 0; x < image.width * zoom; ++x) {
            const uint32_t pixel = image.pixels[size_t(y / zoom) * size_t(image.width) + size_t(x / zoom)];
            rows.insert(rows.end(), {uint8_t(pixel >> 16), uint8_t(pixel >> 8), uint8_t(pixel)});
        }
    }
    return rows;
}

} // namespace

bool WritePng(const std::string& file, const PngImage& image, int zoom)
{
    Bytes out = {0x89, 'P', 'N', 'G', '\r', '\n', 0x1A, '\n'};
    Bytes header;
    Put32(header, uint32_t(image.width * zoom));
    Put32(header, uint32_t(image.height * zoom));
    // Eight bits per channel, red, green and blue, no interlacing.
    header.insert(header.end(), {8, 2, 0, 0, 0});
    PutChunk(out, "IHDR", header);
    PutChunk(out, "IDAT", Stored(Rows(image, zoom)));
    PutChunk(out, "IEND", {});

    std::FILE* f = std::fopen(file.c_str(), "wb");
    if (!f)
        return false;
    const bool written = std::fwrite(out.data(), 1, out.size(), f) == out.size();
    // Closing comes first so that it happens even after a short write; buffered bytes may also
    // fail only then.
    return std::fclose(f) == 0 && written;
}

std::string PictureFile(const std::string& name)
{
    const char* folder = std::getenv("PICTURES");
    return folder ? std::string(folder) + "/" + name + ".png" : std::string();
}
