#pragma once

#include "App/Framework/Drawing/LibraryPort.h"

// Paints nothing, and adds whatever is drawn on it to a hash: two drawings with the same one look the same.
class HashingPort : public LibraryPort {
public:
    explicit HashingPort(Hasher& hasher);

    void SetMatrix(const Matrix4& matrix) override;
    void SetPattern(const ColorValue& color, PaintAttributeTable& table) override;

private:
    static void Take(PVXStream* stream, uint32_t operation, void* bytes, int32_t* length);

    Hasher& hasher;
    PVXStream stream;
};
