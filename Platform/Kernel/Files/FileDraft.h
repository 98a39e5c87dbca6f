#pragma once

#include "Platform/Kernel/Files/FileState.h"
#include "Platform/Kernel/Files/Files.h"

class HeldFile;

// How every file is written. What is new goes into a draft beside the file, which takes the file's place in one step
// once all of it is on the disk. So the file is the old or the new one, whole, whatever fails and whenever the program
// ends.
//
// To others it stays what it was: with its permissions, access list, tags, owner and group. Where a new file can't have
// them, where the folder takes none, and where the file has several names, it is written in place, and a copy of it is
// kept until that is done (KeptCopy.h). A file that may only be read is left alone, and so is one that somebody else
// has saved meanwhile.
class FileDraft {
public:
    explicit FileDraft(const std::string& path); // the program's, of the file; it need not exist, and may be a link
    FileDraft(const FileDraft&) = delete;
    FileDraft& operator=(const FileDraft&) = delete;
    ~FileDraft(); // deletes the draft, unless it has taken the file's place

    // 0, or the first thing that went wrong, as the system numbers them. At the start: why there is no draft.
    int Failure() const { return failure; }

    // Empties it. The stream must end before the draft; what it can't write or close is a failure of the draft.
    std::unique_ptr<std::ostream> Open(FileStreamMode mode);
    std::string Path() const; // the program's, for those who read it
    // Where those write it who do so themselves, and tell whether they could. They may open that for themselves alone.
    std::string Lend();

    // Once everything is written and closed; nothing at all is a failure. False leaves the file as it was.
    bool TakePlace();
    const FileState& Before() const { return before; }
    // As this has left the file. If it is different now, somebody else has saved it.
    const FileState& After() const { return after; }

private:
    bool MakeIn(const std::string& folder);
    int Replace();
    int TakeName();

    const std::string target; // a real path
    const FileState before;
    FileState after = before;
    std::unique_ptr<HeldFile> draft;
    int failure = 0;
};
