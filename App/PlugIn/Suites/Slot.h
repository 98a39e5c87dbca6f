#pragma once

#include "App/PlugIn/Suites/Faces.h"
#include "App/System/Failure.h"

#include <new>
#include <tuple>

// Makes the function of a suite from a lambda that speaks in the host's types:
//
//     .GetCenter = Slot([](const Rect2D& box, Point2D& center) { center = box.GetCenter(); }),
//
// What the lambda takes by reference must not be null; else it is not called and the answer is `fallback`. What it
// takes by pointer may be. No failure passes through the plug-in: a running operation's trap is suspended, so that a
// lack of memory is answered, not raised.
template<int fallback, class Body, class... Parameters>
class SlotMaker {
public:
    template<class Result, class... Arguments>
    using Function = Result (*)(Arguments...);

    template<class Result, class... Arguments>
    constexpr operator Function<Result, Arguments...>() const
    {
        return [](Arguments... arguments) { return Call<Result>(Convert<Parameters>(arguments)...); };
    }

private:
    // References travel as pointers until they are checked.
    template<class Parameter, class Argument>
    static auto Convert(Argument argument)
    {
        using Pointee = std::remove_pointer_t<
            std::conditional_t<std::is_reference_v<Parameter>, std::remove_reference_t<Parameter>*, Parameter>>;
        if constexpr (!std::is_pointer_v<Argument>)
            return static_cast<Parameter>(argument);
        else if constexpr (std::is_class_v<Pointee> && HasFace<Pointee>)
            return FromFace<Pointee>(argument);
        else
            return argument;
    }

    template<class Parameter, class Converted>
    static bool IsMissing(Converted converted)
    {
        if constexpr (std::is_reference_v<Parameter>)
            return !converted;
        else
            return false;
    }

    template<class Parameter, class Converted>
    static Parameter Pass(Converted converted)
    {
        if constexpr (std::is_reference_v<Parameter>)
            return *converted;
        else
            return converted;
    }

    template<class Result, class Answer>
    static Result Return(Answer answer)
    {
        if constexpr (std::is_convertible_v<Answer, Result>)
            return answer;
        else
            return ToFace(answer);
    }

    template<class Result, class... Converted>
    static Result Call(Converted... converted)
    {
        if (!(IsMissing<Parameters>(converted) || ...)) {
            const ScratchSuspension outsideAnyTrap;
            try {
                if constexpr (std::is_void_v<Result>)
                    return (void)Body()(Pass<Parameters>(converted)...);
                else
                    return Return<Result>(Body()(Pass<Parameters>(converted)...));
            } catch (const RaisedFailure&) { // the user has cancelled what the host was doing for the plug-in
            } catch (const std::bad_alloc&) {
            } catch (const std::length_error&) {
            }
        }
        if constexpr (std::is_arithmetic_v<Result>)
            return fallback;
        else
            return Result();
    }
};

template<int fallback, class Body, class Answer, class... Parameters>
SlotMaker<fallback, Body, Parameters...> SlotMakerFor(Answer (Body::*)(Parameters...) const);

template<int fallback = 0, class Body>
constexpr auto Slot(Body)
{
    return decltype(SlotMakerFor<fallback>(&Body::operator()))();
}

// The slots that only read or write one field of a record.
template<class Record, auto field, int fallback = 0>
constexpr auto kGetter = Slot<fallback>([](const Record& record) { return record.*field; });

template<class Record, auto field>
constexpr auto kSetter = Slot([](Record& record, std::remove_cvref_t<decltype(record.*field)> value) {
    record.*field = value;
});
