/*
 * Finds and strips the "&" marks in texts.
 */
#include "Platform/User/Controls/AccessKey.h"

#include "Platform/Kernel/TextCode.h"

char AccessKeyOf(const std::string& text)
{
    // "A&&B&c" gives 'C', as the inner step passes over a doubled mark whole.
    for (size_t i = 0; i + 1 < text.size(); ++i)
        if (text[i] == '&' && text[++i] != '&')
            return UpperCase(text[i]);
    return 0;
}

std::string WithoutAccessMarks(const std::string& text)
{
    std::string result;
    for (size_t i = 0; i < text.size(); ++i)
        if (text[i] != '&' || ++i < text.size())
            result += text[i];
    return result;
}
