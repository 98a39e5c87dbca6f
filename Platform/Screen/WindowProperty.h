#pragma once

#include <X11/Xlib.h>
#include <vector>

// A property of a desktop window that is a list of numbers, atoms or windows; empty when it has none such.
std::vector<unsigned long> WordsOf(Display* display, Window window, const char* property);
std::vector<unsigned long> WordsOf(Display* display, Window window, Atom property);
