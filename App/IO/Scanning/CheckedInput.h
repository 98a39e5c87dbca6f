#pragma once

#include <cstdint>
#include <initializer_list>
#include <istream>
#include <optional>
#include <string_view>

constexpr int kEndOfInput = std::istream::traits_type::eof();

// Groups that lie deeper give their children to the deepest one that is kept.
constexpr std::size_t kDeepestNesting = 256;

// The product of sizes from a file; none when one of them is below 1 or the product is above `most`.
std::optional<int64_t> CheckedProduct(std::initializer_list<int32_t> sizes, int32_t most);

// The bytes of a file, and the rule for the counts in it: a count is never trusted with memory or time. It is
// followed only while there are bytes, and what is read grows as it comes.
//
// It reads in the stream's own buffer and keeps nothing back, so that readers can take turns on one stream.
class CheckedInput {
public:
    explicit CheckedInput(std::istream& stream) : stream(stream), buffer(stream.fail() ? nullptr : stream.rdbuf()) {}

    // These answer a byte or kEndOfInput.
    int Peek() { return Waiting().empty() ? Refill() : static_cast<uint8_t>(Waiting().front()); }
    int Get()
    {
        const int byte = Peek();
        if (byte != kEndOfInput)
            buffer->sbumpc();
        return byte;
    }

    // Takes bytes as long as they are those of the text, and answers whether all were.
    bool TakeText(std::string_view text);

    // Passes over the bytes that `belongs` says yes to, and answers the next one. `take` gets each of them.
    template<class Belongs, class Take>
    int TakeWhile(Belongs belongs, Take take)
    {
        for (;;) {
            const std::string_view waiting = Waiting();
            std::size_t count = 0;
            for (; count < waiting.size() && belongs(static_cast<uint8_t>(waiting[count])); ++count)
                take(waiting[count]);
            if (count > 0)
                GetArea::Advance(*buffer, count);
            const int next = count < waiting.size() ? static_cast<uint8_t>(waiting[count]) : Refill();
            if (next == kEndOfInput || !belongs(next))
                return next;
            take(static_cast<char>(Get()));
        }
    }
    template<class Belongs>
    int SkipWhile(Belongs belongs)
    {
        return TakeWhile(belongs, [](char) {});
    }

    // Calls `readOne` with 0, 1, ... as long as the count and the input last.
    template<class ReadOne>
    void Repeat(int32_t count, ReadOne readOne)
    {
        for (int32_t i = 0; i < count; ++i) {
            if (Peek() == kEndOfInput)
                return NoteCutShort();
            readOne(i);
        }
    }

    // The input ended where more had to come, or the rest could not be read.
    bool IsCutShort() const { return isCutShort || stream.fail(); }
    void NoteCutShort() { isCutShort = true; }

    std::istream& Stream() const { return stream; }

private:
    // The protected view that a stream buffer has of its bytes.
    struct GetArea : std::streambuf {
        static std::string_view Of(std::streambuf& buffer)
        {
            return {(buffer.*&GetArea::gptr)(), (buffer.*&GetArea::egptr)()};
        }
        static void Advance(std::streambuf& buffer, std::size_t count)
        {
            (buffer.*&GetArea::gbump)(static_cast<int>(count));
        }
    };

    std::string_view Waiting() const { return buffer ? GetArea::Of(*buffer) : std::string_view(); }
    int Refill();

    std::istream& stream;
    std::streambuf* buffer; // null when there is nothing more to read
    bool isCutShort = false;
};
