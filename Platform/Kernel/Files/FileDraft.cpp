#include "Platform/Kernel/Files/FileDraft.h"

#include "Platform/Kernel/Files/FileStreams.h"
#include "Platform/Kernel/Files/KeptCopy.h"
#include "Platform/Kernel/Files/OpenFile.h"
#include "Platform/Kernel/Files/Paths.h"

#include <algorithm>
#include <cerrno>
#include <ctime>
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

// Left by a program that was killed. Between two steps of its writer a draft is not open.
bool IsDead(const std::string& draft)
{
    constexpr time_t kLongestStep = 60; // seconds
    const FileState state = StateOf(draft);
    return state.exists && std::time(nullptr) - state.seconds > kLongestStep && !IsInUse(draft, O_RDWR);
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

// Whether nobody can tell the two apart but by their content.
bool BecomeLike(const std::string& path, const std::string& model)
{
    struct stat own, wanted;
    if (stat(path.c_str(), &own) != 0 || stat(model.c_str(), &wanted) != 0 || wanted.st_nlink > 1)
        return false;
    const bool isOwned = own.st_uid == wanted.st_uid && own.st_gid == wanted.st_gid;
    if (!isOwned && chown(path.c_str(), wanted.st_uid, wanted.st_gid) != 0)
        return false;
    if ((own.st_mode & ALLPERMS) != (wanted.st_mode & ALLPERMS) && chmod(path.c_str(), wanted.st_mode & ALLPERMS) != 0)
        return false;
    return TakeTags(path, model);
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

int Overwrite(const std::string& path, int content)
{
    const int file = OpenFile(path, O_WRONLY, 0, FileUse::Exclusive).file;
    if (file < 0)
        return errno;
    const int failure = CopyContent(content, file);
    return close(file) == 0 || failure ? failure : errno;
}

int WriteInPlace(const std::string& draft, const std::string& target)
{
    KeptCopy kept(target);
    if (kept.Failure())
        return kept.Failure();
    const int content = open(draft.c_str(), O_RDONLY | O_CLOEXEC);
    const int failure = content < 0 ? errno : Overwrite(target, content);
    const bool isUntouched = failure == EBUSY; // somebody else has opened it meanwhile
    if (!failure || isUntouched || !Overwrite(target, kept.File()))
        kept.Remove();
    if (content >= 0)
        close(content);
    return failure;
}

} // namespace

FileDraft::FileDraft(const std::string& path) : target(FinalPath(path.c_str())), before(StateOf(target))
{
    failure = Refusal(target);
    if (failure || MakeIn(FolderOf(target)) || !before.exists)
        return;
    const int reason = failure;
    if (!std::ranges::any_of(OwnFolders(), [this](const std::string& folder) { return MakeIn(folder + '/'); }))
        failure = reason;
}

FileDraft::~FileDraft()
{
    if (!draft.empty())
        unlink(draft.c_str());
}

// Only the user can read it until it has the permissions of the file that it replaces.
bool FileDraft::MakeIn(const std::string& folder)
{
    const mode_t permission = before.exists ? 0600 : 0666;
    for (int number = 0;; ++number) {
        const std::string path = folder + ".vertiscape-" + MarkOf(target) + '-' + std::to_string(number);
        if (IsDead(path))
            unlink(path.c_str());
        const int made = open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, permission);
        failure = made >= 0 && close(made) == 0 ? 0 : errno;
        if (failure == EEXIST)
            continue;
        if (!failure)
            draft = path;
        else if (made >= 0)
            unlink(path.c_str());
        return !failure;
    }
}

std::unique_ptr<std::ostream> FileDraft::Open(FileStreamMode mode)
{
    return NewOutputStream(draft, mode, failure);
}

std::string FileDraft::Path() const
{
    return ProgramPath(draft);
}

bool FileDraft::TakePlace()
{
    if (!failure)
        failure = Replace();
    if (!failure)
        draft.clear();
    return !failure;
}

int FileDraft::Replace()
{
    // The draft lies elsewhere, the file is another user's in a folder for all, or a volume of its own.
    constexpr int kOnlyInPlace[] = {EXDEV, EACCES, EPERM, EBUSY};
    if (const int refusal = Refusal(target))
        return refusal;
    const bool isAlike = !before.exists || BecomeLike(draft, target);
    if (const int reason = Flush(draft))
        return reason;
    if (StateOf(target) != before) // only now: flushing may take long
        return ESTALE;
    if (isAlike && rename(draft.c_str(), target.c_str()) == 0) {
        written = StateOf(target);
        Flush(FolderOf(target)); // which need not be readable
        return 0;
    }
    if (isAlike && !(before.exists && std::ranges::count(kOnlyInPlace, errno)))
        return errno;
    const int reason = WriteInPlace(draft, target);
    written = StateOf(target);
    if (!reason)
        unlink(draft.c_str());
    return reason;
}
