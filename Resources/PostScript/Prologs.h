#pragma once

// The resources of type TEXT that make an artwork file a PostScript program.
enum PrologResource {
    kPrologLM3 = 256,
    kPrologLM5 = 258, // and LM6, and printed pages
};
