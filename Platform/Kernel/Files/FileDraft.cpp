#include "Platform/Kernel/Files/FileDraft.h"

#include "Platform/Kernel/Files/CopyContent.h"
#include "Platform/Kernel/Files/FileStreams.h"
#include "Platform/Kernel/Files/HeldFile.h"
#include "Platform/Kernel/Files/KeptCopy.h"
#include "Platform/Kernel/Files/OpenFile.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Kernel/Files/UserFolders.h"

#include <algorithm>
#include <cerrno>
#include <fcntl.h>
#include <optional>
#include <sys/stat.h>
#include <sys/xattr.h>
#include <unistd.h>

namespace {

std::string FolderOf(const std::string& path)
{
    return path.substr(0, path.rfind('/') + 1);
}

// 0, or why the file must not be replaced.
int Refusal(const std::string& path)
{
    struct stat status;
    if (path.empty())
        return ENOENT;
    if (stat(path.c_str(), &status) != 0)
        return errno == ENOENT ? 0 : errno;
    if (!S_ISREG(status.st_mode))
        return S_ISDIR(status.st_mode) ? EISDIR : EINVAL;
    if ((status.st_mode & 0222) == 0) // the administrator may, but should not
        return EACCES;
    if (faccessat(AT_FDCWD, path.c_str(), W_OK, AT_EACCESS) != 0)
        return errno;
    return IsInUse(path) ? EBUSY : 0;
}

// --- What a file is to others

std::vector<std::string> TagNames(const std::string& path)
{
    std::vector<std::string> names;
    std::string list(std::max<ssize_t>(listxattr(path.c_str(), nullptr, 0), 0), '\0');
    list.resize(std::max<ssize_t>(listxattr(path.c_str(), list.data(), list.size()), 0));
    for (std::size_t start = 0; start < list.size(); start += names.back().size() + 1)
        names.emplace_back(list.c_str() + start);
    return names;
}

std::optional<std::string> TagOf(const std::string& path, const std::string& name)
{
    std::string value(std::max<ssize_t>(getxattr(path.c_str(), name.c_str(), nullptr, 0), 0), '\0');
    if (getxattr(path.c_str(), name.c_str(), value.data(), value.size()) != std::ssize(value))
        return {};
    return value;
}

// The access list is one of the tags.
bool TakeTags(const std::string& path, const std::string& model)
{
    for (const std::string& name : TagNames(path))
        if (!TagOf(model, name) && removexattr(path.c_str(), name.c_str()) != 0)
            return false;
    return std::ranges::all_of(TagNames(model), [&](const std::string& name) {
        const std::optional<std::string> value = TagOf(model, name);
        return value && (TagOf(path, name) == value ||
                         setxattr(path.c_str(), name.c_str(), value->data(), value->size(), 0) == 0);
    });
}

mode_t ModeOf(const std::string& path)
{
    struct stat status;
    return stat(path.c_str(), &status) == 0 ? status.st_mode & ALLPERMS : 0;
}

// Whether nobody can tell the two apart but by their content. The permissions come last: whom the access list shuts out
// could read the file until it has that.
bool BecomeLike(const std::string& path, const std::string& model)
{
    struct stat own, wanted;
    if (stat(path.c_str(), &own) != 0 || stat(model.c_str(), &wanted) != 0 || wanted.st_nlink > 1)
        return false;
    const bool isOwned = own.st_uid == wanted.st_uid && own.st_gid == wanted.st_gid;
    if (!isOwned && chown(path.c_str(), wanted.st_uid, wanted.st_gid) != 0)
        return false;
    return TakeTags(path, model) && (ModeOf(path) == ModeOf(model) || chmod(path.c_str(), ModeOf(model)) == 0);
}

// --- Steps of replacing. All answer 0 or the system's error.

int Flush(const std::string& path)
{
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0)
        return errno;
    const bool isFlushed = fsync(file) == 0 || errno == EINVAL; // the second: this file system has nothing to flush
    const int failure = isFlushed ? 0 : errno;
    close(file);
    return failure;
}

struct Overwriting {
    int failure = 0;
    bool isTouched = false;
    FileState after = {};
};

// While it is written, nobody else can save the file. Who has done so before, or puts another one in its place, is
// found out; but a server that can't be reached tells of no other file.
Overwriting Overwrite(const std::string& path, const FileState& known, int content)
{
    const int file = OpenFile(path, O_WRONLY, 0, FileUse::Exclusive).file;
    if (file < 0)
        return {errno};
    Overwriting result = {ESTALE};
    if (StateOf(path) == known) {
        result.failure = CopyContent(content, file);
        result.after = StateOf(path);
        const bool isInPlace = IsFileAt(path, file);
        result.isTouched = isInPlace || !result.after.exists;
        if (!result.failure && !isInPlace)
            result.failure = ESTALE;
    }
    if (close(file) != 0 && !result.failure)
        result.failure = errno;
    return result;
}

// `state` is how the file is known, and follows what this does to it.
int WriteInPlace(const std::string& path, int content, FileState& state)
{
    const KeptCopy kept(path);
    if (kept.Failure())
        return kept.Failure();
    const Overwriting written = Overwrite(path, state, content);
    const bool isDamaged = written.failure && written.isTouched;
    const Overwriting last = isDamaged ? Overwrite(path, StateOf(path), kept.File()) : written;
    if (!isDamaged || !last.failure)
        kept.Remove();
    if (last.isTouched)
        state = last.after;
    return written.failure;
}

} // namespace

FileDraft::FileDraft(const std::string& path) : target(FinalPath(path.c_str())), before(StateOf(target))
{
    failure = Refusal(target);
    if (failure || MakeIn(FolderOf(target)) || !before.exists)
        return;
    const int reason = failure;
    if (!std::ranges::any_of(FoldersForCopies(), [this](const std::string& folder) { return MakeIn(folder); }))
        failure = reason;
}

FileDraft::~FileDraft() = default;

// Only the user can read it until it has the permissions of the file that it replaces.
bool FileDraft::MakeIn(const std::string& folder)
{
    draft = std::make_unique<HeldFile>(folder, target, before.exists ? 0600 : 0666);
    failure = draft->Failure();
    return !failure;
}

std::unique_ptr<std::ostream> FileDraft::Open(FileStreamMode mode)
{
    return NewOutputStream(draft ? draft->Path() : "", mode, failure);
}

std::string FileDraft::Path() const
{
    return ProgramPath(draft ? draft->Path() : "");
}

std::string FileDraft::Lend()
{
    return ProgramPath(draft ? draft->Lend() : "");
}

bool FileDraft::TakePlace()
{
    if (!failure)
        failure = Replace();
    if (!failure)
        draft.reset();
    return !failure;
}

int FileDraft::Replace()
{
    // The draft lies elsewhere, the file is another user's in a folder for all, or a volume of its own.
    constexpr int kOnlyInPlace[] = {EXDEV, EACCES, EPERM, EBUSY};
    draft->TakeBack();
    if (StateOf(draft->Path()).size == 0)
        return ENODATA;
    if (const int refusal = Refusal(target))
        return refusal;
    const bool isAlike = !before.exists || BecomeLike(draft->Path(), target);
    if (const int reason = Flush(draft->Path()))
        return reason;
    const int reason = isAlike ? TakeName() : EPERM;
    const bool isOnlyInPlace = before.exists && std::ranges::count(kOnlyInPlace, reason);
    return isOnlyInPlace ? WriteInPlace(target, draft->File(), after) : reason;
}

int FileDraft::TakeName()
{
    const FileState written = StateOf(draft->Path());
    if (StateOf(target) != before) // only now: flushing may take long
        return ESTALE;
    if (const int reason = draft->MoveTo(target))
        return reason;
    draft->Release(); // it is everybody's file from here on
    after = written;
    Flush(FolderOf(target)); // which need not be readable
    return 0;
}
