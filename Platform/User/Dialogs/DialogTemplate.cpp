/*
 * Reads a dialog template field by field: a header, then the controls it counts. Each read moves
 * the reader on, so the order of the statements is the format.
 */
#include "Platform/User/Dialogs/DialogTemplate.h"

#include "Platform/Kernel/Modules/ResourceRecords.h"
#include "Platform/Kernel/Modules/Resources.h"

// Templates come without their size. What the program made itself is well-formed and never as long as this.
static constexpr size_t kLongest = 1 << 20;

static PixelRect ReadPlace(RecordReader& record)
{
    // In the order left, top, width, height, in dialog units.
    int32_t units[4];
    for (int32_t& unit : units)
        unit = record.SignedWord();
    return RectAt({DialogUnitsToPixelsX(units[0]), DialogUnitsToPixelsY(units[1])},
                  {DialogUnitsToPixelsX(units[2]), DialogUnitsToPixelsY(units[3])});
}

bool DialogTemplate::Read(const void* data)
{
    if (!data)
        return false;
    const size_t size = ResourceBytesFrom(data); // of a plug-in's, which may be damaged
    // Size 0 means that no resource's size is known for the data, and the fixed limit applies.
    RecordReader record(data, size ? size : kLongest);
    style = record.LongWord();
    exStyle = record.LongWord();
    place = ReadPlace(record);
    const uint16_t count = record.Word();
    className = record.Text();
    title = record.Text();
    fontSize = record.Word();
    fontName = record.Text();
    // Stops at the first failed read, whatever count a damaged header gives.
    for (uint16_t i = 0; i < count && record.IsGood(); ++i) {
        Control control;
        control.style = record.LongWord();
        control.exStyle = record.LongWord();
        control.place = ReadPlace(record);
        control.id = record.SignedWord();
        control.className = record.Text();
        control.text = record.Text();
        controls.push_back(std::move(control));
    }
    // On false the fields may be half filled. Controls are appended, so each Read needs a fresh
    // object.
    return record.IsGood();
}
