/*
 * Breaks a text into lines and draws them in a rectangle, or only measures them. DrawTextA first
 * resolves prefixes and tabs into a ShownText, TextLayout then finds the lines in it, and each
 * line is aligned on its own and handed to PaintText. Lines are positions in the shown characters,
 * which the layout refers to and does not copy, so the ShownText must outlive it.
 */
#include "Platform/Gdi/Text/TextFont.h"
#include "Platform/Gdi/Text/TextPainting.h"

#include <cstring>

namespace {

constexpr size_t kTabColumns = 8;

struct Line {
    size_t start = 0, length = 0;
};

// What is shown of a text, and which of its characters is underlined.
struct ShownText {
    std::string characters;
    int32_t underlined = -1;

    ShownText(std::string_view text, uint32_t format)
    {
        size_t lineStart = 0;
        for (size_t i = 0; i < text.size(); ++i) {
            // The increment steps over the prefix, so "a&b" shows "ab" with number 1 underlined
            // and "&&" goes on with its second character. A prefix at the very end shows nothing,
            // and a later one replaces an earlier one.
            if (text[i] == '&' && !(format & DT_NOPREFIX) && ++i < text.size() && text[i] != '&')
                underlined = static_cast<int32_t>(characters.size());
            if (i == text.size())
                break;
            // After 3 characters on the line a tab becomes 8 - 3 = 5 blanks, and after 8 it
            // becomes 8 more. Without DT_EXPANDTABS it is a single blank.
            if (text[i] == '\t')
                characters.append(
                    format & DT_EXPANDTABS ? kTabColumns - (characters.size() - lineStart) % kTabColumns : 1, ' ');
            else
                characters.push_back(text[i]);
            if (text[i] == '\n')
                lineStart = characters.size();
        }
    }
};

class TextLayout {
public:
    // Without DT_WORDBREAK the width has no limit, so Wrap makes one line of each paragraph.
    TextLayout(TextFont& font, const ShownText& text, int32_t width, uint32_t format)
        : font(font),
          text(text.characters),
          width(format & DT_WORDBREAK ? width : INT32_MAX)
    {
        // Breaks do not split the text here, and even an empty text has one line and so a height.
        // Otherwise an empty text has no lines.
        if (format & DT_SINGLELINE) {
            lines.push_back({0, text.characters.size()});
            return;
        }
        size_t start = 0;
        while (start < text.characters.size()) {
            const size_t end = std::min(text.characters.find_first_of("\r\n", start), text.characters.size());
            Wrap(start, end);
            // "\r\n" is one break, and so is either character alone. A break at the end of the
            // text adds no empty line after it.
            start = end + (text.characters.compare(end, 2, "\r\n") == 0 ? 2 : 1);
        }
    }

    const std::vector<Line>& Lines() const { return lines; }
    std::string_view TextOf(const Line& line) const { return std::string_view(text).substr(line.start, line.length); }
    PixelSize Size() const
    {
        int32_t widest = 0;
        for (const Line& line : lines)
            widest = std::max(widest, font.WidthOf(TextOf(line)));
        return {widest, static_cast<int32_t>(lines.size()) * font.Metrics().height};
    }

private:
    // Takes as many words into each line as fit, and at least one; the blanks between lines are not shown.
    void Wrap(size_t start, size_t end)
    {
        // The body runs even when start equals end, which gives an empty paragraph its line.
        do {
            size_t lineEnd = WordEnd(start, end);
            while (lineEnd < end) {
                const size_t next = WordEnd(lineEnd, end);
                // Measures from the line's start, with the blanks between the words. A first word
                // that is too wide is not checked and reaches beyond the width.
                if (font.WidthOf(TextOf({start, next - start})) > width)
                    break;
                lineEnd = next;
            }
            lines.push_back({start, lineEnd - start});
            start = std::min(text.find_first_not_of(' ', lineEnd), end);
        } while (start < end);
    }
    // Passes over blanks, then to the end of the word after them. From any start before the end
    // the result lies further on, which keeps the loops in Wrap moving.
    size_t WordEnd(size_t start, size_t end) const
    {
        const size_t word = std::min(text.find_first_not_of(' ', start), end);
        return std::min(text.find(' ', word), end);
    }

    TextFont& font;
    const std::string& text;
    const int32_t width;
    std::vector<Line> lines;
};

// Where something of that size begins in the room there is.
int32_t Aligned(int32_t start, int32_t end, int32_t size, bool toMiddle, bool toEnd)
{
    // The middle goes before the end when both are asked for. What is too large sticks out on both
    // sides: size 20 between 100 and 110 begins at 95.
    return toMiddle ? start + (end - start - size) / 2 : toEnd ? end - size : start;
}

} // namespace

int32_t DrawTextA(DeviceContext dc, const char* text, int32_t length, PixelRect* rect, uint32_t format)
{
    ContextRecord* context = ContextRecord::Of(dc);
    if (!context || !text || !rect || length < -1)
        return 0;
    *rect = BroughtNear(*rect);
    TextFont& font = *context->state.font->font;
    const ShownText shown(std::string_view(text, length < 0 ? std::strlen(text) : size_t(length)), format);
    const TextLayout layout(font, shown, rect->Width(), format);
    const PixelSize size = layout.Size();
    // Measuring comes before the test for a drawable context, as it needs only the font.
    if (format & DT_CALCRECT) {
        *rect = RectAt(rect->TopLeft(), size);
        return size.height;
    }
    if (!ContextRecord::Drawable(dc))
        return 0;

    const PixelRect room = context->ToPixels(*rect);
    PixelRegion allowed = context->Clip();
    if (!(format & DT_NOCLIP))
        allowed.Intersect(room);
    const bool isSingle = format & DT_SINGLELINE;
    // Without DT_SINGLELINE the lines start at the top, whatever the vertical flags say.
    int32_t y =
        Aligned(room.top, room.bottom, size.height, isSingle && format & DT_VCENTER, isSingle && format & DT_BOTTOM);
    for (const Line& line : layout.Lines()) {
        const std::string_view words = layout.TextOf(line);
        const int32_t x = Aligned(room.left, room.right, font.WidthOf(words), format & DT_CENTER, format & DT_RIGHT);
        // Counted from the line's start: number 12 in a line from 10 on is 2. In earlier lines the
        // number lies beyond the words and meets no character; in later ones it is negative and
        // becomes -1.
        const int32_t underlined = shown.underlined - static_cast<int32_t>(line.start);
        PaintText(*context, {x, y}, words, allowed, underlined < 0 ? -1 : underlined);
        y += font.Metrics().height;
    }
    return size.height;
}
