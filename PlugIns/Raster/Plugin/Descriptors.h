#pragma once

#include "PlugIns/Interface/ZVTypes.h"
#include "PlugIns/Raster/Library/Core/Array.h"
#include "PlugIns/Raster/Library/Core/Status.h"

#include <optional>

// The host's lights and materials, in the words of the library.

class DescriptorList {
public:
    DescriptorList() = default;
    DescriptorList(const DescriptorList&) = delete;
    ~DescriptorList();

    std::span<const char* const> Texts() const { return texts; }
    int Count() const { return int(texts.size()); }

protected:
    NiStatus Append(std::string_view text);

private:
    NiArray<char*> texts; // owned
};

class LightDescriptors : public DescriptorList {
public:
    // White ambient light, and as many of the scene's lights as there is room for.
    NiStatus AddLightsOf(ZVObject* scene);

private:
    static int32_t RasterLightProc(ZVLight* light, void* self);
    NiStatus AddLight(ZVLight* light);
};

// A surface's attribute index is its material's place in the list; the pairs for textures follow.
class AttributeDescriptors : public DescriptorList {
public:
    static constexpr int kEntriesPerTexture = 2;

    NiStatus AddAttributesOf(ZVObject* scene);

    // A material that takes its colour from the table. `entry` is null for flat art.
    NiStatus AddTexturedAttribute(ZVAttrDictEntry* entry, const char* tableName);
    // Keeps the place of a texture that could not be made: the bare material, or for flat art nothing to see.
    NiStatus AddFiller(ZVAttrDictEntry* entry);

private:
    static int32_t RasterAttrProc(ZVAttrDictEntry* entry, void* self);
    NiStatus AddAttribute(ZVAttrDictEntry* entry);
    NiStatus Add(std::string_view text);
};

struct FillColor {
    float red = 0, green = 0, blue = 0;
};

std::optional<FillColor> FillColorOf(ZVAttrDictEntry* entry);
float OpacityOf(ZVAttrDictEntry* entry); // 0 without a fill
