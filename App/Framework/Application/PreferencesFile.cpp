/*
 * Keeps the preferences in a text file: the version first, then the settings in a fixed order, as
 * words parted by blanks and line breaks. Transfer is the one list of that order and runs with a
 * Reader or a Writer, which offer the same calls, so both directions agree. Read takes the version
 * and lets Transfer fill the settings over the values already there. Write puts out the kVersion
 * layout through a draft, and only if the settings have changed.
 */
#include "App/Framework/Application/Preferences.h"

#include "App/Framework/Application/DataFiles.h"
#include "App/IO/Streams/FileStreams.h"

#include <charconv>
#include <istream>
#include <limits>
#include <ostream>

namespace {

// What each version of the file has brought.
constexpr int32_t kFirstReadable = 2, kWithBarFlags = 3, kWithDialogSetting = 4, kWithFolders = 5, kWithAngles = 6;

// A number of the file, and the values that make sense for it.
template<class T>
struct Field {
    // T is const when Write passes its const settings, so the bounds drop the const. Both bounds
    // are themselves allowed, and only Reader looks at them.
    T& value;
    std::remove_const_t<T> low = std::numeric_limits<T>::lowest();
    std::remove_const_t<T> high = std::numeric_limits<T>::max();
};

template<class T>
Field<T> Any(T& value)
{
    return {value};
}

template<class T>
Field<T> Within(T& value, std::remove_const_t<T> low, std::remove_const_t<T> high)
{
    return {value, low, high};
}

template<class T>
Field<T> Switch(T& value)
{
    return {value, 0, 1};
}

template<class T>
Field<T> Coordinate(T& value)
{
    return {value, INT16_MIN, INT16_MAX};
}

class Writer {
public:
    explicit Writer(std::ostream& stream) : stream(stream) {}

    template<class First, class... Others>
    void Line(First first, Others... others)
    {
        stream << first.value;
        ((stream << ' ' << others.value), ...);
        stream << '\n';
    }

    void StandardView(const Preferences&) {} // only older versions have one
    void Folder(const FileSpec& folder) { folder.WriteText(stream); }

private:
    std::ostream& stream;
};

// Takes word after word; a word that is no fitting number leaves its field alone.
class Reader {
public:
    explicit Reader(std::istream& stream) : stream(stream) {}

    // The comma fold takes the fields from left to right, in the order of their words. Line breaks
    // count as blanks, so a short line goes on into the next one.
    template<class... Fields>
    void Line(Fields... fields)
    {
        (Take(fields), ...);
    }

    void StandardView(Preferences& settings)
    {
        // -1 lies outside the range and survives when the word does not fit; the settings then
        // keep their view.
        int32_t view = -1;
        Line(Within(view, 0, kStandardViewCount - 1));
        if (view >= 0)
            settings.SetStandardView(view);
    }

    void Folder(FileSpec& folder) { folder.ReadText(stream); }

private:
    template<class T>
    void Take(Field<T> field)
    {
        std::string word;
        stream >> word;
        T value{};
        const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
        // The whole word must be the number: "12x" stops before its end and changes nothing. At
        // the end of the file the word is empty, an error too, so a short file leaves the
        // remaining settings as they were. A rejected word is still used up, which keeps later
        // fields in step.
        if (error == std::errc() && end == word.data() + word.size() && value >= field.low && value <= field.high)
            field.value = value;
    }

    std::istream& stream;
};

// The lines behind the version, for reading and for writing.
template<class File, class Settings>
void Transfer(File& file, Settings& p, int32_t version)
{
    // These calls are the file's layout. A new line in the middle would shift every later word of
    // existing files, so it needs a new version number and a test for it.
    constexpr int32_t kMostSteps = 1000, kFinestResolution = 100000;
    constexpr float kFullTurn = 360, kLongestStep = 16384;

    file.Line(Switch(p.drawOption));
    file.Line(Switch(p.renderOptionA));
    file.Line(Within(p.renderSetting, 1, kMostSteps));
    for (auto* option : {&p.renderOptionB, &p.renderFlag, &p.beepWhenDone, &p.renderOptionC, &p.renderOptionExtra})
        file.Line(Switch(*option));
    // Version 5 has one number here, the standard view, where version 6 has two angles.
    if (version >= kWithAngles)
        file.Line(Within(p.viewAngles.horizontal, -kFullTurn, kFullTurn),
                  Within(p.viewAngles.vertical, -kFullTurn, kFullTurn));
    else
        file.StandardView(p);
    file.Line(Within(p.operationSetting, 0, kMostSteps));
    file.Line(Within(p.unit, 0, kUnitCount - 1));
    file.Line(Within(p.arrowStep, -kLongestStep, kLongestStep));
    file.Line(Switch(p.viewOption));
    file.Line(Switch(p.meshOption));
    file.Line(Any(p.folderA.volume), Any(p.folderA.directoryId));
    file.Line(Any(p.reservedSetting));
    file.Line(Within(p.undoLevels, 1, INT16_MAX));
    file.Line(Within(p.feedbackSetting, 0, INT16_MAX));

    for (int index = 0; index < kPaletteCount; ++index)
        file.Line(Coordinate(p.palettePositions[index].x), Coordinate(p.palettePositions[index].y),
                  Switch(p.paletteOpen[index]));
    for (auto* rect : {&p.objectWindowRectA, &p.objectWindowRectB, &p.objectWindowRectC, &p.objectWindowRectD,
                       &p.objectsPaletteRect, &p.frameRect})
        file.Line(Coordinate(rect->left), Coordinate(rect->top), Coordinate(rect->right), Coordinate(rect->bottom));
    file.Line(Switch(p.frameMaximized));
    file.Line(Switch(p.showPageMarks));
    file.Line(Within(p.viewSetting1, 1, kFinestResolution));
    file.Line(Within(p.viewSetting2, 1, kFinestResolution));

    if (version >= kWithDialogSetting)
        file.Line(Any(p.dialogSetting));
    if (version >= kWithFolders) {
        file.Folder(p.folderA);
        file.Folder(p.folderB);
    }
}

} // namespace

int Preferences::Read()
{
    const std::unique_ptr<std::istream> stream = OpenFileStream(dataFiles.preferences, kTextStream);
    Reader file(*stream);
    // Stays 0 if there is no number to read. The settings then keep their values, and changed lets
    // the next Write put out a file.
    int32_t found = 0;
    file.Line(Any(found));
    if (found >= kFirstReadable) {
        version = found;
        Transfer(file, *this, version);
        // The flags of these two palettes are read from a version 2 file too, but then replaced by
        // open.
        if (version < kWithBarFlags)
            paletteOpen[kInfoBarPalette] = paletteOpen[kDocumentToolPalette] = 1;
    }
    changed = found < kFirstReadable;
    LoadUnitName();
    return 0;
}

// Answers 0 also when there was nothing to write, and 1 for an invalid file or a failed write.
int Preferences::Write() const
{
    if (!changed)
        return 0;
    if (!dataFiles.preferences.isValid)
        return 1;
    const auto write = [this](FileDraft& draft) {
        const std::unique_ptr<std::ostream> stream = draft.Open(kTextStream);
        Writer file(*stream);
        file.Line(Any(kVersion));
        Transfer(file, *this, kVersion);
        return 0;
    };
    return WriteWholeFile(dataFiles.preferences, write) == 0 ? 0 : 1;
}
