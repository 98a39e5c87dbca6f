#pragma once

#include "Platform/Shell/Exchange/Counted.h"

#include <vector>

// Formats to be walked through.
class FormatList final : public Counted<IEnumFORMATETC, IID_IEnumFORMATETC> {
public:
    explicit FormatList(std::vector<FORMATETC> entries) : entries(std::move(entries)) {}

    OleResult Next(uint32_t count, FORMATETC* to, uint32_t* fetched) override;
    OleResult Skip(uint32_t count) override;
    OleResult Reset() override;
    OleResult Clone(IEnumFORMATETC** result) override;

private:
    const std::vector<FORMATETC> entries;
    size_t place = 0;
};
