/*
 * Follows the tables that shaders fetch by name: derived forms made from a cached image, files
 * found along the search path, and the references that decide how long a table lives. Cached looks
 * into the cache without keeping a reference, so the tests can read `refCount` and see entries
 * vanish.
 */
#include "PlugIns/Raster/Shaders/Support/ShaderTable.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"
#include "Tests/PlugIns/Raster/Shaders/ShadingBench.h"

namespace {

struct ShaderTables : testing::Test, ShadingBench {
    NiTable* Cached(const std::string& name) const
    {
        return NfTableCacheFind(Environment().tableCache, name.c_str(), "");
    }
};

} // namespace

TEST_F(ShaderTables, DerivedFormsAreSharedAndGoWithTheirLastUser)
{
    // A long name, to which the prefix of the derived form is still added in full.
    const std::string name(65, 'n');
    const NiTable* const image = AddQuarters(name.c_str());
    for (const auto& [start, prefix] :
         {std::pair{"texture sampletype=3 name=", "$mvl$-txr-"}, {"bumpmap name=", "$mvl$-bmp-"}}) {
        NiRef<NiProcInstance> first = Make({(start + name).c_str()}), second = Make({(start + name).c_str()});
        ASSERT_TRUE(Cached(prefix + name)) << start;
        EXPECT_TRUE(Cached(prefix + name)->Has(NiTable::mipMapped));
        // One reference for the cache and one for each of the two instances, which shows that the
        // second shares the form made for the first.
        EXPECT_EQ(Cached(prefix + name)->refCount, 3);
        first = nullptr;
        EXPECT_TRUE(Cached(prefix + name));
        second = nullptr;
        // The last user takes the derived form out of the cache too, although the cache held a
        // reference. The image it was made from stays.
        EXPECT_FALSE(Cached(prefix + name));
    }
    EXPECT_EQ(Cached(name), image);
}

TEST_F(ShaderTables, AreReadAlongTheSearchPath)
{
    const TemporaryFolder folder;
    // The length is given because the header contains zeros, at which a plain string would end.
    // The texels are filled with 0x33, and 51 / 255 gives the grey of 0.2 expected below.
    folder.Write("sky.tga", std::string("\0\0\2\0\0\0\0\0\0\0\0\0\2\0\2\0\30\0", 18) + std::string(12, '\x33'));
    NfSetSearchPath(context.get(), folder.Real("").c_str());
    batch.uv[0] = {0.5f, 0.5f};

    const NiRef<NiProcInstance> texture = Make({"texture name=sky.tga sampletype=3"});
    ASSERT_EQ(ShadeBatch(*texture), NI_OK);
    EXPECT_TRUE(Near(batch.results[0].color, Grey(0.2f)));
    EXPECT_TRUE(Cached("sky.tga")->Has(NiTable::mipMapped));
    EXPECT_TRUE(Near(Shade({"texture name=sky.tga"}).color, Grey(0.2f)));

    const NiRef<NiProcInstance> bumps = Make({"bumpmap name=sky.tga properties=repeat=1"});
    // The properties become the subName of the derived form, so the same image with other
    // properties gets an entry of its own.
    EXPECT_TRUE(NfTableCacheFind(Environment().tableCache, "$mvl$-bmp-sky.tga", "repeat=1"));
    EXPECT_TRUE(reported.empty());
}

TEST_F(ShaderTables, OutliveTheirCache)
{
    AddQuarters("image");
    const NiRef<NiProcInstance> texture = Make({"texture name=image sampletype=1"});
    // The environment loses its pointer before the cache is freed, so nothing can reach the freed
    // cache through it. The instance's own reference keeps the table alive for the shading below.
    NfTableCacheFree(std::exchange(Environment().tableCache, nullptr));
    batch.uv[0] = {0.25f, 0.75f};
    EXPECT_EQ(ShadeBatch(*texture), NI_OK);
    EXPECT_TRUE(Near(batch.results[0].color, kNiRed));
}

TEST_F(ShaderTables, StayInTheCacheWhenTheyAreRefused)
{
    const NiRGBA8 texel = {};
    const NiTable* const row = AddTable("row", nullptr, NiDataType::RGBA8, 1, 0, &texel);
    Light({"slide direction=0,0,1 up=0,1,0 name=row"});
    EXPECT_EQ(reported, std::vector{INFO_MISSING});
    // Only the cache's reference is left, so the refused light has given back its own.
    EXPECT_EQ(row->refCount, 1);

    NiShaderTable held;
    EXPECT_EQ(NiShaderTableGet(held, Environment(), {.name = "row", .residency = NiResidency::File}), 0x800dfu);
    EXPECT_EQ(NiShaderTableGet(held, Environment(), {.name = "row", .dataType = NiDataType::Depth}), 0x800ddu);
    EXPECT_FALSE(held);
    EXPECT_EQ(NiShaderTableRelease("other", nullptr, Environment().tableCache), FAILURE);
    // This drops the entry itself, so `row` must not be used from here on.
    EXPECT_EQ(NiShaderTableRelease("row", nullptr, Environment().tableCache), NI_OK);
    EXPECT_FALSE(NfTableCacheFind(Environment().tableCache, "row", nullptr));
}
