#pragma once

#include <cstdint>
#include <utility>

// The planar-map engine has no return codes: whatever fails in it raises a failure, which travels
// outward frame by frame. The engine's frames catch nothing else.

enum EngineFailureCode : int32_t {
    kEngineUnbalanced = 1, // a frame was closed out of order
    kEngineCheck = 2,      // a condition does not hold
    kEngineExhausted = 3,  // no memory, or no allocations left
    kEngineCancelled = 4,  // the map's callback has ended the work
};

struct EngineFailure {
    int32_t code = 0;
    const char* message = nullptr; // may be null

    explicit operator bool() const { return code != 0; }
};

// Without an open frame this ends the process.
[[noreturn]] void raise1(int32_t code, const char* message);
[[noreturn]] void abort1(int32_t code, const char* message);

#define ENGINE_MESSAGE(name, text) "(\"" name "\", " text ")"
// ENGINE_CHECK("vtrdes", v) raises ("vtrdes", v) for a null v.
#define ENGINE_CHECK(name, ...) ENGINE_CHECK_TEXT(name, #__VA_ARGS__, __VA_ARGS__)
// The same where the message words the condition in its own way.
#define ENGINE_CHECK_TEXT(name, text, ...) ((__VA_ARGS__) ? void() : raise1(kEngineCheck, ENGINE_MESSAGE(name, text)))

class EngineFrame;
extern EngineFrame* topexcept1; // the innermost open frame
void except1reset();

// An open frame, a local of the function that opens it.
class EngineFrame {
public:
    EngineFrame() : enclosing(topexcept1) { topexcept1 = this; }
    ~EngineFrame()
    {
        if (topexcept1 != this)
            abort1(kEngineUnbalanced, "try1: undefined topexcept1");
        topexcept1 = enclosing;
    }
    EngineFrame(const EngineFrame&) = delete;
    EngineFrame& operator=(const EngineFrame&) = delete;

private:
    EngineFrame* enclosing;
};

// Runs `body` in a frame and answers the failure that ended it, or one with code 0.
template<class Body>
EngineFailure catch1(Body&& body)
{
    try {
        EngineFrame frame;
        std::forward<Body>(body)();
    } catch (const EngineFailure& failure) {
        return failure;
    }
    return {};
}

// Runs `body` in a frame and answers what it answers. When the engine fails inside, `undo` frees what
// the caller holds and the failure is raised again.
template<class Body, class Undo>
decltype(auto) try1(Body&& body, Undo&& undo)
{
    try {
        EngineFrame frame;
        return std::forward<Body>(body)();
    } catch (const EngineFailure& failure) {
        std::forward<Undo>(undo)();
        raise1(failure.code, failure.message);
    }
}
