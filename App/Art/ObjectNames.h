#pragma once

#include <cstddef>
#include <string>

constexpr std::size_t kLongestObjectName = 31;

// The texts of group 269, after which new objects are named.
enum ObjectNameText {
    kNameOfGroup = 8,
    kNameOfCompound = 9,
    kNameOfText = 12,
    kNameOfPath = 13,
    kNameOfPicture = 14,
};

std::string LoadObjectName(int text);
std::string DefaultObjectName(int text, int number); // the text and the number behind it
// Raises the number at the end of the name, or gives it a 1. The name becomes no longer than it may be.
void AppendNumberToName(std::string& name);
