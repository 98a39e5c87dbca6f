#pragma once

#include <type_traits>
#include <utility>

// Gives a variable another value for as long as it exists.
template<class Value>
class ScopedValue {
public:
    ScopedValue(Value& variable, std::type_identity_t<Value> value)
        : variable(variable),
          before(std::exchange(variable, std::move(value)))
    {
    }
    ~ScopedValue() { variable = std::move(before); }
    ScopedValue(const ScopedValue&) = delete;
    ScopedValue& operator=(const ScopedValue&) = delete;

private:
    Value& variable;
    Value before;
};
