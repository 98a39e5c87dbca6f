#pragma once

#include "PlugIns/Raster/Tables/MipRecord.h"

#include <array>
#include <bit>

// The library's own files: this header, the levels where there are any, then the elements. Numbers are in the byte
// order of whoever made the file.

enum class QarmType : int16_t {
    None = -1,
    Image = 2,
    Runs = 11,
    OtherImage = 21, // read like Image
    Mip = 22,
    WordRow = 23,
    ByteRow = 24,
    OtherWordMip = 27, // read like WordMip, but only when the option "format" says so
    WordMip = 28,
    BumpMip = 29,
    Depth = 30,
};

NiOrganisation QarmTypeToFormat(QarmType type);
QarmType QarmFormatToType(NiOrganisation format);
// In the file; 0 for what is no type.
int32_t QarmElementBytes(QarmType type);

struct QarmHeader {
    static constexpr uint32_t kMagic = 59520;
    using Bytes = std::array<uint8_t, 1024>;

    // False when the magic number is missing in either byte order.
    bool Decode(const Bytes& bytes);
    Bytes Encode() const;

    bool IsSwapped() const { return order != std::endian::native; }

    std::endian order = std::endian::native;
    uint32_t magic = kMagic;
    uint16_t version = 2;
    char text[128] = {}; // the table's descriptor
    int16_t height = 0;  // 0 for a row
    int16_t width = 0;
    QarmType type = QarmType::None;
    uint16_t opaque = 0;
    NiDepthRecord depthRecord{};
    uint16_t flag2 = 0;
};

using QarmMipBytes = std::array<uint8_t, 132>;

NiMipRecord QarmDecodeMipHeader(const QarmMipBytes& bytes, std::endian order);
QarmMipBytes QarmEncodeMipHeader(const NiMipRecord& mip, std::endian order);
