#pragma once

#include <string>

// Each number with as many bytes as its type has, the lowest first.
template<class... Numbers>
void AppendLittleEndian(std::string& bytes, Numbers... numbers)
{
    const auto append = [&bytes](auto number) {
        for (std::size_t i = 0; i < sizeof number; ++i)
            bytes += static_cast<char>(number >> 8 * i);
    };
    (append(numbers), ...);
}
