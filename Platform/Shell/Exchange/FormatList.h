#pragma once

#include "Platform/Shell/Exchange/Counted.h"

#include <vector>

// Formats to be walked through. It keeps their owner alive, if it is given one.
class FormatList final : public Counted<IEnumFORMATETC, IID_IEnumFORMATETC> {
public:
    explicit FormatList(std::vector<FORMATETC> entries, IUnknown* owner = nullptr)
        : entries(std::move(entries)),
          owner(NewReference(owner))
    {
    }

    OleResult Next(uint32_t count, FORMATETC* to, uint32_t* fetched) override;
    OleResult Skip(uint32_t count) override;
    OleResult Reset() override;
    OleResult Clone(IEnumFORMATETC** result) override;

private:
    const std::vector<FORMATETC> entries;
    const Held<IUnknown> owner;
    size_t place = 0;
};

std::vector<uint16_t> FormatsOf(IDataObject& data);                             // in its own order
bool HasFormat(const std::vector<FORMATETC>& entries, const FORMATETC& wanted); // on one of those media
uint32_t TymedForFormat(uint16_t format);
