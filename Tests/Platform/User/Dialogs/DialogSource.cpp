/*
 * Packs a dialog and its controls into one binary template. Add appends a control's record and
 * counts it; Data writes the header with that count, puts the records behind it and keeps the
 * result in a member, so that the returned pointer outlives the call.
 */
#include "Tests/Platform/User/Dialogs/DialogSource.h"

#include "Platform/Kernel/Modules/RecordWriter.h"

DialogSource::DialogSource(PixelSize size, uint32_t style, uint32_t exStyle)
    : size(size),
      style(style),
      exStyle(exStyle)
{
}

DialogSource& DialogSource::Add(const char* className, int32_t id, const PixelRect& place, const char* text,
                                uint32_t controlStyle)
{
    RecordWriter record;
    record.LongWord(controlStyle | WS_CHILD | WS_VISIBLE);
    record.LongWord(0);
    // Size follows position, not the right and bottom edges: {5, 40, 95, 50} is written as 5, 40,
    // 90, 10, then the id.
    for (int32_t number : {place.left, place.top, place.Width(), place.Height(), id})
        record.Word(static_cast<uint16_t>(number));
    record.Text(className);
    record.Text(text);
    controls += record.Take();
    ++count;
    return *this;
}

const void* DialogSource::Data()
{
    RecordWriter record;
    record.LongWord(style);
    record.LongWord(exStyle);
    for (int32_t number : {0, 0, size.width, size.height, int32_t{count}})
        record.Word(static_cast<uint16_t>(number));
    record.Text(className);
    record.Text("Every control");
    record.Word(8);
    record.Text("MS Sans Serif");
    all = record.Take() + controls;
    return all.data();
}
