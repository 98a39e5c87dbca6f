/*
 * Packs resources into one string of bytes and reads them back, from a file that begins with the
 * mark or from a section of a 64-bit little-endian ELF file. ReadFile finds the bytes and hands
 * them to Read, which keeps them in `packed` and builds entries whose `bytes` are views into that
 * string. Read sorts the entries, and Find relies on that order for its binary search. Views and
 * found entries hold only until the next Read or Clear.
 */
#include "Platform/Kernel/Modules/ResourceTable.h"

#include "Platform/Kernel/Modules/ResourceRecords.h"
#include "Platform/Kernel/TextCode.h"

#include <algorithm>
#include <elf.h>
#include <sys/stat.h>
#include <tuple>
#include <unistd.h>

namespace {

constexpr std::string_view kMark("\x89VsRes1\n", 8);
constexpr std::string_view kSection = ".vsres"; // Tools/ResourceSection.s.in puts it there
// FilePart::Read refuses a larger size before it allocates anything, so a damaged length cannot
// ask for huge memory.
constexpr uint64_t kMostBytes = 64 << 20;
constexpr size_t kAlignment = 4;

template<class T>
void AppendNumber(std::string& packed, T value)
{
    packed.append(reinterpret_cast<const char*>(&value), sizeof value);
}

void AppendKey(std::string& packed, const ResourceKey& key)
{
    AppendNumber(packed, key.number);
    // The 1 takes the NUL along, which ends the text for the reader. Pack counts it in its offsets
    // too.
    packed.append(key.text.c_str(), key.text.size() + 1);
}

ResourceKey ReadKey(RecordReader& reader)
{
    ResourceKey key;
    key.number = reader.Word();
    key.text = reader.Text();
    return key;
}

bool IsBefore(const ResourceEntry& a, const ResourceEntry& b)
{
    // Keys compare by text first and then by number, so numbered keys, whose text is empty, come
    // before named ones.
    return std::tie(a.type, a.name) < std::tie(b.type, b.name);
}

// A part of a file, checked against its length.
class FilePart {
public:
    explicit FilePart(int file) : file(file)
    {
        // If this fails, or the file is not a regular one, the size stays 0 and every read of at
        // least one byte is refused.
        struct stat status;
        if (fstat(file, &status) == 0 && S_ISREG(status.st_mode))
            fileSize = status.st_size;
    }

    uint64_t FileSize() const { return fileSize; }

    bool Read(uint64_t offset, uint64_t size, std::string& bytes) const
    {
        // The offset is checked first so that the subtraction cannot wrap. In a file of 100 bytes,
        // 20 bytes at offset 90 are refused, since only 10 are left.
        if (offset > fileSize || size > fileSize - offset || size > kMostBytes)
            return false;
        bytes.resize(size);
        // pread leaves the file's own position alone. A short read counts as a failure.
        return pread(file, bytes.data(), size, static_cast<off_t>(offset)) == static_cast<ssize_t>(size);
    }

    template<class Record>
    bool Read(uint64_t offset, Record& record) const
    {
        std::string bytes;
        if (!Read(offset, sizeof record, bytes))
            return false;
        std::memcpy(&record, bytes.data(), sizeof record);
        return true;
    }

private:
    int file;
    uint64_t fileSize = 0;
};

// Whether the file is a shared object or program whose sections can be read; `found` stays empty without ours.
bool ReadSection(const FilePart& file, std::string& found)
{
    Elf64_Ehdr header;
    // The headers are copied straight into Elf64 structures, so class, byte order and the size of
    // a section header must match them exactly.
    if (!file.Read(0, header) || std::memcmp(header.e_ident, ELFMAG, SELFMAG) != 0 ||
        header.e_ident[EI_CLASS] != ELFCLASS64 || header.e_ident[EI_DATA] != ELFDATA2LSB ||
        header.e_shentsize != sizeof(Elf64_Shdr))
        return false;
    if (header.e_shnum == 0)
        return true;

    std::string bytes, names;
    // The count has 16 bits, so this is at most 65535 * 64 = 4194240 bytes, well below kMostBytes.
    if (!file.Read(header.e_shoff, header.e_shnum * sizeof(Elf64_Shdr), bytes))
        return false;
    std::vector<Elf64_Shdr> sections(header.e_shnum);
    std::memcpy(sections.data(), bytes.data(), bytes.size());
    if (header.e_shstrndx >= sections.size())
        return false;
    const Elf64_Shdr& nameSection = sections[header.e_shstrndx];
    if (!file.Read(nameSection.sh_offset, nameSection.sh_size, names))
        return false;

    // `sh_name` is an offset into the name table. The string's own NUL ends the last name even
    // where the table lacks one. A SHT_NOBITS section has no bytes in the file and so counts as
    // damaged.
    for (const Elf64_Shdr& section : sections)
        if (section.sh_name < names.size() && kSection == names.c_str() + section.sh_name)
            return section.sh_type != SHT_NOBITS && file.Read(section.sh_offset, section.sh_size, found);
    return true;
}

} // namespace

ResourceKey::ResourceKey(const char* text) : text(UpperCase(text))
{
}

ResourceKey::ResourceKey(NameOrNumber key)
    : ResourceKey(key.Name() ? ResourceKey(key.Name()) : ResourceKey(static_cast<int>(key.Number())))
{
}

NameOrNumber ResourceKey::AsNameOrNumber() const
{
    // An empty text marks a numbered key.
    return text.empty() ? NameOrNumber(number) : NameOrNumber(text.c_str());
}

std::string ResourceTable::Pack(const std::vector<ResourceEntry>& entries)
{
    // Offsets count from the mark, so the size of the whole directory must be known before the
    // first entry is written. One entry with two numbered keys gives 12 + 14 = 26.
    size_t offset = kMark.size() + sizeof(uint32_t);
    for (const ResourceEntry& entry : entries)
        offset += 2 * (sizeof(uint16_t) + 1 + sizeof(uint32_t)) + entry.type.text.size() + entry.name.text.size();

    std::string packed(kMark), bytes;
    AppendNumber(packed, static_cast<uint32_t>(entries.size()));
    for (const ResourceEntry& entry : entries) {
        // Pads with zeros up to the next multiple of 4 in the finished string. With a directory of
        // 26 bytes the first resource gets 2 bytes of padding and starts at 28; if it has 5 bytes,
        // the next starts at 36.
        bytes.resize((offset + bytes.size() + kAlignment - 1) / kAlignment * kAlignment - offset);
        AppendKey(packed, entry.type);
        AppendKey(packed, entry.name);
        AppendNumber(packed, static_cast<uint32_t>(offset + bytes.size()));
        AppendNumber(packed, static_cast<uint32_t>(entry.bytes.size()));
        bytes += entry.bytes;
    }
    return packed + bytes;
}

bool ResourceTable::ReadFile(int file)
{
    const FilePart part(file);
    std::string bytes;
    // The whole file is read again, mark included, because the offsets count from there.
    if (part.Read(0, kMark.size(), bytes) && bytes == kMark)
        return part.Read(0, part.FileSize(), bytes) && Read(std::move(bytes));
    // The first bytes of the file may still be in here. Left in place, they would be taken for
    // resources when an ELF file has no such section.
    bytes.clear();
    hasCode = ReadSection(part, bytes);
    return hasCode && (bytes.empty() || Read(std::move(bytes)));
}

bool ResourceTable::Read(std::string packedBytes)
{
    // The bytes must be in their final place before any view of them is made.
    packed = std::move(packedBytes);
    entries.clear();
    // A string shorter than the mark compares unequal, so the subtraction below cannot wrap.
    if (packed.compare(0, kMark.size(), kMark) != 0)
        return false;
    RecordReader reader(packed.data() + kMark.size(), packed.size() - kMark.size());
    const uint32_t count = reader.LongWord();
    for (uint32_t i = 0; i < count && reader.IsGood(); ++i) {
        ResourceEntry entry;
        entry.type = ReadKey(reader);
        entry.name = ReadKey(reader);
        const uint32_t offset = reader.LongWord(), size = reader.LongWord();
        if (!reader.IsGood() || offset > packed.size() || size > packed.size() - offset) {
            entries.clear();
            return false;
        }
        entry.bytes = std::string_view(packed).substr(offset, size);
        entries.push_back(std::move(entry));
    }
    if (!reader.IsGood())
        entries.clear();
    // Among entries with equal keys the stable sort keeps the order of the file, and Find returns
    // the first.
    std::stable_sort(entries.begin(), entries.end(), IsBefore);
    return reader.IsGood();
}

void ResourceTable::Clear()
{
    // Swapping with an empty temporary releases the memory, which clear() need not do.
    std::vector<ResourceEntry>().swap(entries);
    std::string().swap(packed);
}

const ResourceEntry* ResourceTable::Find(const ResourceKey& type, const ResourceKey& name) const
{
    const ResourceEntry wanted{type, name, {}};
    const auto found = std::lower_bound(entries.begin(), entries.end(), wanted, IsBefore);
    return found != entries.end() && found->type == type && found->name == name ? &*found : nullptr;
}

size_t ResourceTable::BytesFrom(const void* place) const
{
    // Compared as integers, since `<` on pointers into unrelated objects has no specified result.
    // The answer runs to the end of `packed`, not of one resource: with 50 bytes from 1000, place
    // 1030 gives 20.
    const auto start = reinterpret_cast<uintptr_t>(packed.data()), wanted = reinterpret_cast<uintptr_t>(place);
    return wanted >= start && wanted < start + packed.size() ? start + packed.size() - wanted : 0;
}
