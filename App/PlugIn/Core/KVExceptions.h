#pragma once

#include <string>

// No exception may leave a plug-in, and some do all the same. Whoever calls one catches them all, and goes on as after
// an error of it.

// Only while one is caught: names it in the terminal, after `whose` it was. A failure of the program itself, which has
// only passed through the plug-in, goes on to its trap.
void KVNameException(const std::string& whose);
