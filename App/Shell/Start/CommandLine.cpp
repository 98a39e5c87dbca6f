/*
 * Cuts the command line into words from the front and sorts each into the list of files, the list
 * of missing names or the print flag. Each pass shortens the rest, until it is empty or a shortcut
 * stops it.
 */
#include "App/Shell/Start/CommandLine.h"

#include "Platform/Kernel/Files/Files.h"
#include "Platform/Kernel/Locale.h"

static bool BeginsPath(std::string_view text)
{
    return text.starts_with("\\\\") || (text.size() >= 2 && text[1] == ':');
}

// Takes it off the front, with the blank behind it.
static std::string TakeWord(std::string_view& tail)
{
    // In "C:\My Files\a.vsc D:\b.vsc" the first blank stands before "Files" and is kept; the
    // second stands before "D:" and ends the word.
    std::size_t end = tail.find(' ');
    while (end != std::string_view::npos && !BeginsPath(tail.substr(end + 1)))
        end = tail.find(' ', end + 1);
    const std::string word(tail.substr(0, end));
    // The last word has no blank behind it, so one more would go past the end.
    tail.remove_prefix(std::min(word.size() + 1, tail.size()));
    return word;
}

// Whether it may be read is told in a window, for those who double-click it.
static bool IsFile(const std::string& path)
{
    const uint32_t attributes = GetFileAttributesA(path.c_str());
    return attributes != kNoFileAttributes && !(attributes & FILE_ATTRIBUTE_DIRECTORY);
}

StartupFileList ParseCommandLine(std::string_view commandTail)
{
    StartupFileList files;
    while (!commandTail.empty()) {
        const std::string word = TakeWord(commandTail);
        if (lstrcmpiA(word.c_str(), "-p") == 0 || lstrcmpiA(word.c_str(), "/p") == 0)
            files.print = true;
        else if (word.ends_with(".lnk") || word.ends_with(".LNK"))
            break;
        else if (IsFile(word))
            files.paths.push_back(word);
        else
            files.missing.push_back(word);
    }
    return files;
}
