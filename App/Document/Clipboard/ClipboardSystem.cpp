/*
 * Exchanges the store's entries with the system's clipboard. ExportSystem writes copies of them
 * beside a tag of this instance. ImportSystem empties the store and only notes the first known
 * format; Fetch brings the data over when GetData or FetchForPaste asks for it. The sequence
 * number saved at each exchange ties the two sides together: the note holds only while that number
 * stands, and IsSystemTagGone looks at the tag only after it has changed.
 */
#include "App/Art/Picture/RasterArt.h"
#include "App/Document/Clipboard/Clipboard.h"
#include "App/Document/Clipboard/DibPictures.h"
#include "Platform/Gdi/Metafiles.h"
#include "Platform/Shell/Exchange/Clipboard.h"

#include <algorithm>
#include <cstring>
#include <random>
#include <string>

namespace {

constexpr std::size_t kArtworkPadding = 64; // its block is a multiple of this, and ends in a zero

// With zeros behind the bytes up to that size.
OwnedBlock CopyOf(GlobalHandle block, std::size_t size)
{
    // The size must be no less than the block's own, since all the block's bytes are copied
    // whatever it says.
    OwnedBlock copy = IsMemoryLow(size) ? nullptr : NewSharedBlock(size);
    if (copy)
        std::ranges::copy(LockedBlock(block).bytes, LockedBlock(copy.get()).bytes.begin());
    return copy;
}

// The format's name and two zeros, and then what no other instance has: two users can share a display.
const std::string& OwnTag()
{
    // Being static, the random part is drawn once a run, so an exported tag can be recognised
    // later.
    static const std::string tag =
        std::string(kTagFormatName) + std::string(2, 0) + std::to_string(std::random_device()());
    return tag;
}

OwnedBlock NewTag()
{
    OwnedBlock tag = NewSharedBlock(OwnTag().size());
    if (tag)
        std::ranges::copy(OwnTag(), LockedBlock(tag.get()).bytes.begin());
    return tag;
}

// Null for one that is missing or shorter.
GlobalHandle SystemBlock(uint32_t format, std::size_t leastSize = 1)
{
    // The clipboard must be open. The handle stays the clipboard's: it is not to be freed, and is
    // good only until CloseClipboard, so callers copy from it.
    const auto block = static_cast<GlobalHandle>(GetClipboardData(format));
    return block && GlobalSize(block) >= leastSize ? block : nullptr;
}

StorageMedium CopyOfPicture(GlobalHandle picture)
{
    OwnedBlock copy = CopyOf(picture, GlobalSize(picture));
    if (!copy)
        return {};
    const LockedBlock block(copy.get());
    MetafileHandle& metafile = reinterpret_cast<METAFILEPICT*>(block.bytes.data())->metafile;
    // The copied bytes still name the clipboard's metafile. The picture needs one of its own,
    // because ReleaseStgMedium will delete it along with the block.
    metafile = CopyMetaFileA(metafile);
    return {TYMED_MFPICT, copy.release()};
}

} // namespace

// Where the store had nothing to export, there has never been a tag; it is not gone for that.
bool Clipboard::IsSystemTagGone() const
{
    if (GetClipboardSequenceNumber() == systemNumber)
        return false;
    if (!IsClipboardFormatAvailable(tagFormat))
        return true;
    if (!OpenClipboard(owner))
        return false;
    const GlobalHandle tag = SystemBlock(tagFormat, OwnTag().size());
    // A block may be larger than was asked for, so only the tag's length is compared.
    const bool isGone = !tag || std::memcmp(LockedBlock(tag).bytes.data(), OwnTag().data(), OwnTag().size()) != 0;
    CloseClipboard();
    return isGone;
}

void Clipboard::ExportSystem()
{
    if (!OpenClipboard(owner))
        return;
    if (picture || HasData(kStoreText) || HasData(kStoreArtwork) || HasData(kStore3DMF))
        ExportEntries();
    CloseClipboard();
    isChanged = false;
    // Read after closing, the number includes this program's own writes, which would otherwise
    // look like somebody else's.
    systemNumber = GetClipboardSequenceNumber();
}

// What there is no memory for is left out.
void Clipboard::ExportEntries()
{
    // This also makes the owner window the clipboard's owner, which SetClipboardData needs. The
    // system then owns the blocks it is given, hence the copies.
    EmptyClipboard();
    SetClipboardData(tagFormat, NewTag().release());
    if (const GlobalHandle text = GetData(kStoreText))
        SetClipboardData(CF_TEXT, CopyOf(text, GlobalSize(text)).release());
    if (const GlobalHandle artwork = GetData(kStoreArtwork)) {
        // 100 bytes become 128, and 128 become 192: the added one leaves room for a zero even
        // after an exact multiple.
        const std::size_t padded = (GlobalSize(artwork) / kArtworkPadding + 1) * kArtworkPadding;
        SetClipboardData(artworkFormat, CopyOf(artwork, padded).release());
    }
    if (const GlobalHandle dib = picture ? DibToPackedDib(*picture) : nullptr) {
        SetClipboardData(CF_METAFILEPICT, DibToMetafilePict(dib));
        SetClipboardData(CF_DIB, dib);
        SetClipboardData(CF_BITMAP, DibToBitmap(dib));
    }
}

void Clipboard::ImportSystem()
{
    // IsOnOffer compares with this number, so it is saved along with the note. FreeAll clears
    // onOffer and has to come before the new note.
    systemNumber = GetClipboardSequenceNumber();
    FreeAll();
    onOffer = FirstTypeOnOffer();
    isChanged = false;
}

FourCharCode Clipboard::FirstTypeOnOffer() const
{
    // The order must match ImportFirstFormat's, or Fetch would bring another type than the one
    // noted here.
    const std::pair<uint32_t, FourCharCode> types[] = {{artworkFormat, kStoreArtwork},
                                                       {CF_TEXT, kStoreText},
                                                       {CF_METAFILEPICT, kStorePicture},
                                                       {CF_DIB, kStoreBitmap}};
    for (const auto& [format, type] : types)
        if (IsClipboardFormatAvailable(format))
            return type;
    return 0;
}

bool Clipboard::IsEmpty() const
{
    return blocks.empty() && !systemPicture.handle && !picture && !scene;
}

bool Clipboard::IsAwaited() const
{
    return !onOffer && IsEmpty() && IsClipboardSilent();
}

bool Clipboard::FetchForPaste() const
{
    // Passing onOffer itself asks whether there is a note and whether it still holds.
    if (IsAwaited() || IsOnOffer(onOffer))
        Fetch();
    return !IsEmpty();
}

bool Clipboard::IsOnOffer(FourCharCode type) const
{
    return type && type == onOffer && GetClipboardSequenceNumber() == systemNumber;
}

// What the user has no patience for stays on offer.
void Clipboard::Fetch() const
{
    if (!OpenClipboard(owner))
        return;
    ImportFirstFormat();
    CloseClipboard();
    if (!IsEmpty())
        onOffer = 0;
}

void Clipboard::ImportFirstFormat() const
{
    // Only the first format found is copied. Text gets a byte more than its block, so that it ends
    // in a zero even if the other program left that out.
    if (const GlobalHandle artwork = SystemBlock(artworkFormat))
        blocks[kStoreArtwork] = CopyOf(artwork, GlobalSize(artwork));
    else if (const GlobalHandle text = SystemBlock(CF_TEXT))
        blocks[kStoreText] = CopyOf(text, GlobalSize(text) + 1);
    else if (const GlobalHandle metafile = SystemBlock(CF_METAFILEPICT, sizeof(METAFILEPICT)))
        systemPicture = CopyOfPicture(metafile);
    else if (const GlobalHandle dib = SystemBlock(CF_DIB))
        blocks[kStoreBitmap] = CopyOf(dib, GlobalSize(dib));
}
