/*
 * Keeps the sinks that want to hear when a data object changes. Advise stores a wish and gives out
 * its number, with which Unadvise removes it. SendOnDataChange asks the object it is given for the
 * data in the format of each wish and passes them on. Each stored wish owns one reference to its
 * sink, released when the wish or the holder goes.
 */
#include "Platform/Shell/Exchange/FormatList.h"

namespace {

constexpr uint32_t ADVF_NODATA = 1; // told of the change, without the data

class DataAdviseHolder final : public Counted<IDataAdviseHolder, IID_IDataAdviseHolder> {
public:
    OleResult Advise(IDataObject*, FORMATETC* format, uint32_t flags, IAdviseSink* sink, uint32_t* connection) override
    {
        if (!format || !sink || !connection)
            return E_INVALIDARG;
        sink->AddRef();
        // Numbers begin at 1 and count on after a wish is removed, so an old number does not hit a
        // newer wish.
        wishes.push_back({*format, flags, sink, *connection = ++lastConnection});
        return S_OK;
    }

    OleResult Unadvise(uint32_t connection) override
    {
        for (auto wish = wishes.begin(); wish != wishes.end(); ++wish)
            if (wish->connection == connection) {
                IAdviseSink* const sink = wish->sink;
                // Erased before the release, which may run code of the sink that comes back to
                // this holder and changes the list.
                wishes.erase(wish);
                sink->Release();
                return S_OK;
            }
        return E_INVALIDARG;
    }

    OleResult EnumAdvise(IUnknown** result) override
    {
        std::vector<FORMATETC> formats;
        for (const Wish& wish : wishes)
            formats.push_back(wish.format);
        *result = new FormatList(std::move(formats));
        return S_OK;
    }

    OleResult SendOnDataChange(IDataObject* data, uint32_t, uint32_t flags) override
    {
        const std::vector<Wish> told = wishes; // a sink may leave when it hears
        // The copy holds no references of its own. All are taken before the first call, since one
        // sink may make another leave that is still to be told.
        for (const Wish& wish : told)
            wish.sink->AddRef();
        for (Wish wish : told) {
            StorageMedium medium;
            // The flag counts from either side, and then the medium goes out empty. If the data
            // can't be had, this sink is not told.
            if ((wish.flags | flags) & ADVF_NODATA || data->GetData(&wish.format, &medium) >= 0)
                wish.sink->OnDataChange(&wish.format, &medium);
            // The medium is freed as soon as the sink returns, so a sink has to copy what it wants
            // to keep.
            ReleaseStgMedium(&medium);
            wish.sink->Release();
        }
        return S_OK;
    }

private:
    struct Wish {
        FORMATETC format;
        uint32_t flags;
        IAdviseSink* sink;
        uint32_t connection;
    };

    ~DataAdviseHolder() override
    {
        for (const Wish& wish : wishes)
            wish.sink->Release();
    }

    std::vector<Wish> wishes;
    uint32_t lastConnection = 0;
};

} // namespace

// The caller gets the reference with which the object begins.
OleResult CreateDataAdviseHolder(IDataAdviseHolder** result)
{
    *result = new DataAdviseHolder;
    return S_OK;
}
