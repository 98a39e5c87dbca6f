#include "App/Document/Dragging/DataObject.h"
#include "Platform/Shell/Exchange/Clipboard.h"
#include "Platform/Shell/Exchange/ClipboardData.h"
#include "Platform/Shell/Exchange/FormatList.h"

#include <gtest/gtest.h>

namespace {

TEST(DataObject, RendersOnlyWhenAskedAndLetsNoExceptionOut)
{
    const Held<CDataObject> data(new CDataObject);
    data->AddFormat(CF_DIB);
    OwnedMedium medium;
    FORMATETC request = {.clipboardFormat = CF_DIB};
    EXPECT_EQ(data->GetData(&request, &medium), OLE_E_NOTRUNNING);

    std::vector<uint16_t> asked;
    data->FInit([&asked](uint16_t format) -> void* {
        asked.push_back(format);
        if (format == CF_BITMAP)
            throw std::bad_alloc();
        return format == CF_DIB ? BlockOf("picture") : nullptr;
    });
    EXPECT_TRUE(DataObjectHasFormat(*data, CF_DIB));
    request.medium = TYMED_GDI;
    EXPECT_EQ(data->QueryGetData(&request), S_FALSE);
    for (const uint16_t format : {CF_HDROP, CF_TEXT, CF_BITMAP, CF_DIB})
        EXPECT_EQ(DataObjectGetData(*data, format, medium), format == CF_DIB) << format;
    EXPECT_EQ(asked, (std::vector<uint16_t>{CF_TEXT, CF_BITMAP, CF_DIB}));
    EXPECT_EQ(data->DUnadvise(1), E_FAIL);
}

TEST(DataObject, ItsEnumeratorWalksTheFormatsAndKeepsItAlive)
{
    auto* const data = new CDataObject;
    for (const uint16_t format : {CF_TEXT, CF_METAFILEPICT, CF_DIB})
        data->AddFormat(format);
    IEnumFORMATETC* list = nullptr;
    EXPECT_EQ(data->EnumFormatEtc(DATADIR_SET, &list), E_FAIL);
    ASSERT_EQ(data->EnumFormatEtc(DATADIR_GET, &list), S_OK);
    EXPECT_EQ(data->Release(), 1u);

    FORMATETC entries[3];
    uint32_t fetched = 0;
    EXPECT_EQ(list->Skip(1), S_OK);
    EXPECT_EQ(list->Skip(3), S_FALSE); // and it stays
    EXPECT_EQ(list->Next(2, entries, nullptr), E_POINTER);
    EXPECT_EQ(list->Next(3, entries, &fetched), S_FALSE);
    EXPECT_EQ(fetched, 2u);
    EXPECT_EQ(entries[0].medium, TYMED_MFPICT);
    list->Release();
}

} // namespace
