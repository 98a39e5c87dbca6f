/*
 * Finds, reads or derives the table that a procedure asks for and gives back its use of the cache
 * entry later. NiShaderTableGet drops the old hold, then an Acquisition searches the cache, falls
 * back to the file, and notes the key under which the table ended up. That key goes into the
 * NiShaderTable, whose Release needs it to find the same entry again. Derived forms are cached
 * under a prefixed name so that they can stand beside the image they came from.
 */
#include "PlugIns/Raster/Shaders/Support/ShaderTable.h"

#include "PlugIns/Raster/Tables/Context.h"
#include "PlugIns/Raster/Tables/Pyramids.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr std::string_view kMipPrefix = "$mvl$-txr-";
constexpr std::string_view kBumpPrefix = "$mvl$-bmp-";

// Null when there is no memory. The prefix "$mvl$-txr-" and the name "wood" take 10 + 4 + 1 = 15
// bytes.
NiText Joined(std::string_view prefix, std::string_view name)
{
    NiText text(static_cast<char*>(NiAllocBytes(prefix.size() + name.size() + 1)));
    if (text)
        *std::ranges::copy(name, std::ranges::copy(prefix, text.get()).out).out = '\0';
    return text;
}

bool IsImage(NiDataType type)
{
    return type == NiDataType::RGBA8 || type == NiDataType::RGB8;
}

// Serves a single request: Run moves the names out of it at the end.
class Acquisition {
public:
    Acquisition(const NiShadeEnv& environment, const NiTableRequest& request)
        : context(environment.context),
          cache(environment.tableCache),
          request(request)
    {
    }

    NiStatus Run(NiShaderTable& held)
    {
        ownName = NiCopyText(request.name);
        derivedName = Joined(WantsBump() ? kBumpPrefix : kMipPrefix, request.name);
        NiText subName = request.subName ? NiCopyText(request.subName) : nullptr;
        // Checked before the cache is touched, so that running out of memory here leaves no entry
        // without a holder. A null subName is valid and is told apart from a failed copy.
        if (!ownName || !derivedName || (request.subName && !subName))
            return TABLE_ERROR | NO_MEMORY;
        if (const NiStatus status = FindOrMake())
            return status;
        // FindOrMake has left `key` at the name of the entry, whether that was there before or has
        // just been added.
        held.table = NfTableCacheFind(cache, key->get(), request.subName);
        held.cache = cache;
        held.usedName = std::move(*key);
        held.subName = std::move(subName);
        return NI_OK;
    }

private:
    bool WantsBump() const { return request.dataType == NiDataType::Bump; }
    bool WantsMipMap() const { return IsImage(request.dataType) && request.sampleType == NiSampleType::Mip; }

    NiStatus FindOrMake()
    {
        // The derived form is tried first, since the plain name may hold an image without MIP
        // levels or slopes.
        NiTable* found = WantsBump() || WantsMipMap() ? Find(derivedName) : nullptr;
        if (!found && !(found = Find(ownName)))
            return MakeFromFile();
        const bool isImage = IsImage(found->dataType);
        // An image cached under its plain name stays there for its other users; what is derived
        // from it gets an entry of its own.
        if (isImage && (WantsBump() || (WantsMipMap() && !found->Has(NiTable::mipMapped))))
            return AddDerived(found, derivedName);
        // RGB8 and RGBA8 pass for each other here, but slopes do not pass for an image.
        if (found->dataType != request.dataType && !(isImage && IsImage(request.dataType)))
            return TABLE_ERROR | CANT_CONVERT_DATA;
        return NfTableCacheRef(cache, key->get(), request.subName);
    }

    NiTable* Find(NiText& name)
    {
        // Set even when nothing is found, so the last Find or Add decides which name Run hands
        // over.
        key = &name;
        return NfTableCacheFind(cache, name.get(), request.subName);
    }

    NiStatus MakeFromFile()
    {
        const bool makesSlopes = WantsBump() && request.bumpFromImage;
        NiTableRef read;
        NiStatus status = NfTableNew(read, context, NiResidency::Memory);
        if (!status) {
            status = NfTableFromFile(read.get(), makesSlopes ? NiDataType::RGB8 : request.dataType, request.name,
                                     context->searchPath.get(), request.name, request.properties);
        }
        if (status)
            return status;
        // Slopes go under the prefixed name, because the plain one would stand for the image in
        // the file.
        if (makesSlopes)
            return AddDerived(read.get(), derivedName);
        // Here the plain name is free, so the MIP form made from the file takes it and a later
        // request finds it there.
        return WantsMipMap() && !read->Has(NiTable::mipMapped) ? AddDerived(read.get(), ownName)
                                                               : Add(read.get(), ownName);
    }

    NiStatus AddDerived(NiTable* image, NiText& name)
    {
        const auto derive = WantsBump() ? NfImageToBump : NfImageToTexture;
        NiTableRef derived;
        NiStatus status = NfTableNew(derived, context, NiResidency::Memory);
        if (!status)
            status = derive(image, derived.get(), name.get(), 0, request.properties);
        return status ? status : Add(derived.get(), name);
    }

    NiStatus Add(NiTable* table, NiText& name)
    {
        key = &name;
        // The sample type is set before the table enters the cache; a failure keeps it out.
        const NiStatus status = NfTableSetSample(table, request.sampleType);
        return status ? status : NfTableCacheAdd(cache, name.get(), request.subName, table);
    }

    NiContext* context;
    NiTableCache* cache;
    const NiTableRequest& request;
    NiText ownName, derivedName;
    NiText* key = nullptr; // that of the two under which the table is cached
};

} // namespace

NiStatus NiShaderTable::Release()
{
    const NiStatus status = table ? NiShaderTableRelease(usedName.get(), subName.get(), cache) : NI_OK;
    // With the table gone, a second call, such as the destructor's, does not give up the same use
    // twice.
    table = nullptr;
    cache = nullptr;
    return status;
}

NiStatus NiShaderTableGet(NiShaderTable& held, const NiShadeEnv& environment, const NiTableRequest& request)
{
    held.Release();
    if (request.residency != NiResidency::Memory)
        return TABLE_ERROR | NEEDS_MEM_RESIDENT;
    return Acquisition(environment, request).Run(held);
}

NiStatus NiShaderTableRelease(const char* name, const char* subName, NiTableCache* cache)
{
    // For "wood" the keys tried are "wood", "$mvl$-bmp-wood" and "$mvl$-txr-wood". A key from
    // NiShaderTable::usedName is already complete and matches here.
    if (NfTableCacheFind(cache, name, subName))
        return NfTableCacheRemove(cache, name, subName);
    for (const std::string_view prefix : {kBumpPrefix, kMipPrefix}) {
        const NiText derivedName = Joined(prefix, name);
        if (!derivedName)
            return TABLE_ERROR | NO_MEMORY;
        if (NfTableCacheFind(cache, derivedName.get(), subName))
            return NfTableCacheRemove(cache, derivedName.get(), subName);
    }
    return FAILURE;
}

NiStatus NiShaderTableTraits(const NiShadeEnv& environment, const NiTableRequest& request, NiTableTraits& traits)
{
    NiContext* const context = environment.context;
    // Only the plain name is looked up; a table cached just under a prefixed name is judged by its
    // file.
    const NiTable* const cached = NfTableCacheFind(environment.tableCache, request.name, request.subName);
    NiTableStats stats;
    if (cached)
        stats.flags = cached->flags;
    else if (const NiStatus status =
                 NfTableStats(context->searchPath.get(), request.name, context, &stats, nullptr, 0, request.properties))
        return status;
    traits.opaque = stats.flags & NiTable::opaque;
    traits.mipMapped = stats.flags & NiTable::mipMapped;
    traits.holdsSlopes =
        cached ? cached->dataType == NiDataType::Bump : stats.organisation == NiOrganisation::BumpMipFile;
    return NI_OK;
}
