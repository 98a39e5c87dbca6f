#pragma once

#include "App/Geometry/Matrix4.h"
#include "App/Geometry/Saturate.h"

#include <array>
#include <deque>
#include <vector>

// The numbers that wait for an operator: on a stack, or between the last pair of brackets. One that is asked for and
// missing is 0.
class Operands {
public:
    void Add(float number)
    {
        if (isInBrackets)
            bracketed.push_back(number);
        else
            Push(number);
    }
    void Push(float number) { stack.push_back(number); }
    void OpenBrackets()
    {
        bracketed.clear();
        isInBrackets = true;
    }
    void CloseBrackets() { isInBrackets = false; }
    bool IsInBrackets() const { return isInBrackets; }

    // --- From the stack
    float Pop()
    {
        if (stack.empty())
            return 0;
        const float number = stack.back();
        stack.pop_back();
        return number;
    }
    int32_t PopInt() { return SaturatingInt(Pop()); }
    void Drop(std::size_t count) { stack.resize(stack.size() - std::min(count, stack.size())); }
    // The last so many, in the order of the file.
    template<std::size_t count>
    std::array<float, count> Pop()
    {
        std::array<float, count> numbers;
        for (std::size_t i = count; i-- > 0;)
            numbers[i] = Pop();
        return numbers;
    }
    Point2D PopPoint()
    {
        const auto [x, y] = Pop<2>();
        return {x, y};
    }
    Matrix4 PopMatrix() { return MatrixOf(Pop<6>()); }

    // --- From the brackets, first to last
    std::size_t BracketedCount() const { return bracketed.size(); }
    template<std::size_t count>
    std::array<float, count> TakeBracketed()
    {
        std::array<float, count> numbers{};
        for (std::size_t i = 0; i < count && !bracketed.empty(); ++i) {
            numbers[i] = bracketed.front();
            bracketed.pop_front();
        }
        return numbers;
    }
    Matrix4 TakeBracketedMatrix() { return MatrixOf(TakeBracketed<6>()); }

private:
    static Matrix4 MatrixOf(const std::array<float, 6>& numbers)
    {
        Matrix4 matrix;
        for (std::size_t next = 0; const int place : {0, 1, 4, 5, 12, 13})
            matrix.m[place] = numbers[next++];
        return matrix;
    }

    std::vector<float> stack;
    std::deque<float> bracketed;
    bool isInBrackets = false;
};
