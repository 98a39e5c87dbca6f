#pragma once

#include <string>

class Art;
class ArtComplex;

// All that makes up a tree but what it has measured, to tell whether it is as it was.
std::string Dump(const Art& art);

// What must always be true of a tree: parents, summaries of what lies below, kept bounds. Empty when it is; otherwise
// what is wrong.
std::string FindFault(const ArtComplex& root);
