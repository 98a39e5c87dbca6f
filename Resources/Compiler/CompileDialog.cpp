/*
 * Compiles a dialog statement into its binary record. The header with its options is read first,
 * then the controls between the begin and the end, each recognised by its keyword. Every form of
 * control is brought into the same Control structure, so that one function writes them all. The
 * controls are gathered in a record of their own, because their number has to stand in front of
 * them.
 */
#include "Platform/Kernel/Modules/RecordWriter.h"
#include "Platform/User/Dialogs/Dialogs.h"
#include "Resources/Compiler/ResourceCompiler.h"

namespace {

// Controls that have a keyword of their own; a style in the source adds to theirs.
struct ControlKind {
    const char* keyword;
    const char* className;
    uint32_t style;
    bool hasText;
};
// To add a keyword, a line here is enough, as long as its operands come in the order that
// TakeControl reads.
constexpr ControlKind kControlKinds[] = {
    {"LTEXT", "STATIC", SS_LEFT | WS_GROUP, true},
    {"CTEXT", "STATIC", SS_CENTER | WS_GROUP, true},
    {"RTEXT", "STATIC", SS_RIGHT | WS_GROUP, true},
    {"PUSHBUTTON", "BUTTON", BS_PUSHBUTTON | WS_TABSTOP, true},
    {"DEFPUSHBUTTON", "BUTTON", BS_DEFPUSHBUTTON | WS_TABSTOP, true},
    {"CHECKBOX", "BUTTON", BS_CHECKBOX | WS_TABSTOP, true},
    {"AUTOCHECKBOX", "BUTTON", BS_AUTOCHECKBOX | WS_TABSTOP, true},
    {"AUTO3STATE", "BUTTON", BS_AUTO3STATE | WS_TABSTOP, true},
    {"RADIOBUTTON", "BUTTON", BS_RADIOBUTTON, true},
    {"AUTORADIOBUTTON", "BUTTON", BS_AUTORADIOBUTTON, true},
    {"GROUPBOX", "BUTTON", BS_GROUPBOX, true},
    {"EDITTEXT", "EDIT", ES_LEFT | WS_BORDER | WS_TABSTOP, false},
    {"COMBOBOX", "COMBOBOX", WS_TABSTOP, false},
    {"LISTBOX", "LISTBOX", LBS_NOTIFY | WS_BORDER, false},
    {"SCROLLBAR", "SCROLLBAR", SBS_HORZ, false},
};

// The styles start with what every control needs, and a style in the source is combined with them.
// What the source leaves out stays zero or empty.
struct Control {
    uint32_t style = WS_CHILD | WS_VISIBLE, exStyle = 0;
    uint16_t place[4] = {}; // x, y, width, height
    uint16_t id = 0;
    std::string className, text;
};

// A control that shows a picture has its number for a text.
std::string TakeTextOrNumber(SourceReader& source)
{
    // The number is kept as decimal digits, so picture 101 becomes the text "101".
    return source.IsText() ? source.Text() : std::to_string(source.ShortNumber());
}

void TakePlace(SourceReader& source, uint16_t (&place)[4])
{
    for (uint16_t& number : place) {
        // Compares addresses to find the first number, which has no comma before it.
        if (&number != place)
            source.Comma();
        number = source.ShortNumber();
    }
}

void WritePlace(RecordWriter& record, const uint16_t (&place)[4])
{
    for (const uint16_t number : place)
        record.Word(number);
}

// CONTROL text, id, class, style, x, y, width, height, extended style
Control TakeGeneralControl(SourceReader& source)
{
    Control control;
    control.text = TakeTextOrNumber(source);
    source.Comma();
    control.id = source.ShortNumber();
    source.Comma();
    // The class may be quoted or a bare word.
    control.className = source.IsText() ? source.Text() : source.Word("a class");
    source.Comma();
    control.style = source.Flags(control.style);
    source.Comma();
    TakePlace(source, control.place);
    if (source.TakeSymbol(','))
        control.exStyle = source.Flags();
    return control;
}

// text (where there is one), id, x, y, width, height, style, extended style
Control TakeControl(SourceReader& source, const ControlKind& kind)
{
    Control control;
    control.className = kind.className;
    control.style |= kind.style;
    if (kind.hasText) {
        control.text = TakeTextOrNumber(source);
        source.Comma();
    }
    control.id = source.ShortNumber();
    source.Comma();
    TakePlace(source, control.place);
    if (source.TakeSymbol(','))
        control.style = source.Flags(control.style);
    // The extended style can only come after a style, since the first comma is always taken for
    // that one.
    if (source.TakeSymbol(','))
        control.exStyle = source.Flags();
    return control;
}

// ICON number, id, x, y, and as it is: width, height, style. It is as large as its picture.
Control TakeIcon(SourceReader& source)
{
    Control control;
    control.className = "STATIC";
    control.style |= SS_ICON;
    control.text = TakeTextOrNumber(source);
    source.Comma();
    control.id = source.ShortNumber();
    // A comma is required before x and y, as the id precedes them, but width and height may be
    // missing. "ICON 5, 100, 10, 20" ends at the missing third comma with the place 10, 20, 0, 0,
    // and without a size there can be no style either.
    for (uint16_t& number : control.place) {
        if (&number >= control.place + 2 && !source.TakeSymbol(','))
            return control;
        if (&number < control.place + 2)
            source.Comma();
        number = source.ShortNumber();
    }
    if (source.TakeSymbol(','))
        control.style = source.Flags(control.style);
    return control;
}

Control TakeAnyControl(SourceReader& source)
{
    // Taking a keyword also moves the source on, so each form starts reading right behind it.
    if (source.TakeWord("CONTROL"))
        return TakeGeneralControl(source);
    if (source.TakeWord("ICON"))
        return TakeIcon(source);
    for (const ControlKind& kind : kControlKinds)
        if (source.TakeWord(kind.keyword))
            return TakeControl(source, kind);
    // Must not return, as there is no control to hand back.
    source.FailAtNext("a control is missing");
}

// The order of these fields is the format of the record, whichever order the source had: the class
// comes before the text, and both come last.
void WriteControl(RecordWriter& record, const Control& control)
{
    record.LongWord(control.style);
    record.LongWord(control.exStyle);
    WritePlace(record, control.place);
    record.Word(control.id);
    record.Text(control.className);
    record.Text(control.text);
}

// The defaults hold for what the source doesn't mention. Unlike that of a control, a STYLE
// replaces the default style entirely.
struct DialogHeader {
    uint32_t style = WS_POPUP | WS_BORDER | WS_SYSMENU, exStyle = 0;
    uint16_t place[4] = {};
    std::string className, title, font = "MS Sans Serif";
    uint16_t fontSize = 8;
};

DialogHeader TakeHeader(SourceReader& source)
{
    DialogHeader header;
    TakePlace(source, header.place);
    // The options may come in any order, and a repeated one overrides the earlier. The first word
    // that is none of them ends the header and is left for the caller.
    for (;;) {
        if (source.TakeWord("STYLE"))
            header.style = source.Flags();
        else if (source.TakeWord("EXSTYLE"))
            header.exStyle = source.Flags();
        else if (source.TakeWord("CAPTION"))
            header.title = source.Text();
        else if (source.TakeWord("CLASS"))
            header.className = source.Text();
        else if (source.TakeWord("FONT")) {
            header.fontSize = source.ShortNumber();
            source.Comma();
            header.font = source.Text();
        } else
            break;
    }
    // Done after the loop, so that a STYLE behind the CAPTION can't remove the title bar again.
    if (!header.title.empty())
        header.style |= WS_CAPTION;
    return header;
}

} // namespace

std::string CompileDialog(SourceReader& source)
{
    const DialogHeader header = TakeHeader(source);
    // Written apart and appended at the end, since the count is known only after the last control.
    RecordWriter controls;
    uint16_t count = 0;
    source.Begin();
    for (; !source.TakeEnd(); ++count)
        WriteControl(controls, TakeAnyControl(source));

    RecordWriter record;
    record.LongWord(header.style);
    record.LongWord(header.exStyle);
    WritePlace(record, header.place);
    record.Word(count);
    record.Text(header.className);
    record.Text(header.title);
    // The font is written even if the source names none, so the record then holds the default of 8
    // points.
    record.Word(header.fontSize);
    record.Text(header.font);
    return record.Take() + controls.Take();
}
