/*
 * Compiles menus and accelerator tables into their binary records. A menu is a run of items in
 * which a popup is followed directly by its own items, so CompileItem and CompileItems call each
 * other for each level. No counts are written: a flag on the last item of a level marks its end.
 * Accelerators are entries of four words each, whose keys are checked against their options.
 */
#include "Platform/Kernel/Modules/RecordWriter.h"
#include "Platform/Kernel/Modules/ResourceRecords.h"
#include "Platform/User/Menus/Menus.h"
#include "Resources/Compiler/ResourceCompiler.h"

namespace {

// A flag of 0, as for ASCII, makes a keyword allowed without any effect.
struct Option {
    const char* keyword;
    uint16_t flag;
};

// What follows an item or accelerator, with or without commas.
uint16_t TakeOptions(SourceReader& source, std::initializer_list<Option> options)
{
    uint16_t flags = 0;
    for (;;) {
        // A comma promises another option: "GRAYED, CHECKED" and "GRAYED CHECKED" give the same
        // flags, but "GRAYED," with nothing known behind it is an error.
        const bool isExpected = source.TakeSymbol(',');
        bool isKnown = false;
        for (const Option& option : options)
            if (source.TakeWord(option.keyword)) {
                flags |= option.flag;
                isKnown = true;
                break;
            }
        if (!isKnown && isExpected)
            source.FailAtNext("an option is missing");
        if (!isKnown)
            return flags;
    }
}

uint16_t TakeItemOptions(SourceReader& source)
{
    return TakeOptions(
        source,
        {{"GRAYED", MF_GRAYED}, {"INACTIVE", MF_DISABLED}, {"CHECKED", MF_CHECKED}, {"MENUBREAK", MF_MENUBREAK}});
}

void WriteItem(RecordWriter& record, uint32_t flags, uint16_t id, const std::string& text)
{
    record.Word(static_cast<uint16_t>(flags));
    record.Word(id);
    record.Text(text);
}

void CompileItems(SourceReader& source, RecordWriter& record);

void CompileItem(SourceReader& source, RecordWriter& record)
{
    if (source.TakeWord("POPUP")) {
        const std::string text = source.Text();
        // A popup has no command, so its id is 0. It is written before its items, which a reader
        // expects right behind it.
        WriteItem(record, MF_POPUP | TakeItemOptions(source), 0, text);
        return CompileItems(source, record);
    }
    if (!source.TakeWord("MENUITEM"))
        source.FailAtNext("MENUITEM or POPUP is missing");
    if (source.TakeWord("SEPARATOR"))
        return WriteItem(record, MF_SEPARATOR, 0, "");
    const std::string text = source.Text();
    source.Comma();
    const uint16_t id = source.ShortNumber();
    WriteItem(record, TakeItemOptions(source), id, text);
}

void CompileItems(SourceReader& source, RecordWriter& record)
{
    source.Begin();
    // An empty level would have no item to carry MF_END.
    if (source.TakeEnd())
        source.Fail("a menu needs an item");
    size_t last;
    do {
        // Remembers where the item starts, as its flags are its first word. For a popup this is
        // the popup itself and not the last item inside it, which has been marked by the inner
        // call.
        last = record.Size();
        CompileItem(source, record);
    } while (!source.TakeEnd());
    record.SetBits(last, MF_END);
}

// "^C" is Ctrl+C as a character.
uint16_t TakeKey(SourceReader& source)
{
    if (!source.IsText())
        return source.ShortNumber();
    const std::string key = source.Text();
    // "^C" gives 'C' - '@' = 3, and the whole range gives 0 to 31. A small letter, as in "^c", is
    // refused below for its two characters.
    if (key.size() == 2 && key[0] == '^' && key[1] >= '@' && key[1] <= '_')
        return key[1] - '@';
    if (key.size() != 1)
        source.Fail("a key is one character, \"^C\" for Ctrl+C, or a number");
    // Without the cast, a character above 127 could become negative and fill the upper byte of the
    // key.
    return static_cast<unsigned char>(key[0]);
}

} // namespace

std::string CompileMenu(SourceReader& source)
{
    RecordWriter record;
    CompileItems(source, record);
    return record.Take();
}

std::string CompileAccelerators(SourceReader& source)
{
    RecordWriter record;
    source.Begin();
    while (!source.TakeEnd()) {
        // Asked before TakeKey, which uses up the text.
        const bool isText = source.IsText();
        uint16_t key = TakeKey(source);
        source.Comma();
        const uint16_t command = source.ShortNumber();
        const uint16_t flags = TakeOptions(source, {{"VIRTKEY", FVIRTKEY},
                                                    {"ASCII", 0},
                                                    {"NOINVERT", FNOINVERT},
                                                    {"SHIFT", FSHIFT},
                                                    {"CONTROL", FCONTROL},
                                                    {"ALT", FALT}});
        // Virtual keys of letters have the numbers of the capitals, so "a" turns from 97 into 65.
        // A key given as a number is taken as it is.
        if ((flags & FVIRTKEY) && isText) {
            key = key >= 'a' && key <= 'z' ? key - 'a' + 'A' : key;
            if (!(key >= 'A' && key <= 'Z') && !(key >= '0' && key <= '9'))
                source.Fail("only letters and digits have their character's number as a key");
        }
        if (!(flags & FVIRTKEY) && (flags & (FSHIFT | FCONTROL)))
            source.Fail("SHIFT and CONTROL need VIRTKEY");
        record.Word(flags);
        record.Word(key);
        record.Word(command);
        // Fills the entry up to 8 bytes.
        record.Word(0);
    }
    return record.Take();
}
