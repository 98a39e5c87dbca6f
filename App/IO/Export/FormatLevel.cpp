/*
 * Holds, for each level, the PostScript text that brackets the artwork, and picks one by write
 * mode. PsOutput takes the pieces in file order: suppliedProcsets in the header, includedProcsets
 * or the prolog resource in the prolog, initialization in the setup and termination in the
 * trailer. Each termination ends its level's procsets in the reverse of the order they were
 * started in. The texts are written as they stand, so a missing line end would run two lines
 * together.
 */
#include "App/IO/Export/FormatLevel.h"

#include "Resources/PostScript/Prologs.h"

// Zentu_packedarray is started inside includedProcsets, straight after its own include, so it runs
// before the later procsets are read. That is why initialization doesn't mention it, though
// termination ends it, last of all.
constexpr FormatLevel kLevelLM3 = {
    .hasLayers = false,
    .prologResource = kPrologLM3,
    .suppliedProcsets = "%%DocumentSuppliedResources: procset Zentu_packedarray 2.0 0\n"
                        "%%+ procset Zentu_cmykcolor 1.1 0\n"
                        "%%+ procset Zentu_cshow 1.1 0\n"
                        "%%+ procset Zentu_customcolor 1.0 0\n"
                        "%%+ procset Zentu_typography_LM3 1.0 1\n"
                        "%%+ procset Zentu_pattern_LM3 1.0 0\n"
                        "%%+ procset Zentu_Lineamentor_LM3 1.0 1\n",
    .includedProcsets = "%%IncludeResource: procset Zentu_packedarray 2.0 0\n"
                        "Zentu_packedarray /initialize get exec\n"
                        "%%IncludeResource: procset Zentu_cmykcolor 1.1 0\n"
                        "%%IncludeResource: procset Zentu_cshow 1.1 0\n"
                        "%%IncludeResource: procset Zentu_customcolor 1.0 0\n"
                        "%%IncludeResource: procset Zentu_typography_LM3 1.0 1\n"
                        "%%IncludeResource: procset Zentu_pattern_LM3 1.0 0\n"
                        "%%IncludeResource: procset Zentu_LineamentorA_LM3 1.0 1\n",
    .initialization = "Zentu_cmykcolor /initialize get exec\n"
                      "Zentu_cshow /initialize get exec\n"
                      "Zentu_customcolor /initialize get exec\n"
                      "Zentu_typography_LM3 /initialize get exec\n"
                      "Zentu_pattern_LM3 /initialize get exec\n"
                      "Zentu_Lineamentor_LM3 /initialize get exec\n",
    .termination = "Zentu_Lineamentor_LM3 /terminate get exec\n"
                   "Zentu_pattern_LM3 /terminate get exec\n"
                   "Zentu_typography_LM3 /terminate get exec\n"
                   "Zentu_customcolor /terminate get exec\n"
                   "Zentu_cshow /terminate get exec\n"
                   "Zentu_cmykcolor /terminate get exec\n"
                   "Zentu_packedarray /terminate get exec\n",
};

// The typography procset is started with two operands below it on the stack: get takes only
// Zentu_typography_LM5 and the key, so Zentu_Lineamentor_LM5_vars and Zentu_Lineamentor_LM5 stay
// there for the procedure that exec runs. Both names must be defined by then, although
// Zentu_Lineamentor_LM5 itself is initialized last.
constexpr FormatLevel kLevelLM5 = {
    .hasLayers = true,
    .prologResource = kPrologLM5,
    .suppliedProcsets = "%%DocumentSuppliedResources: procset Zentu_level2_LM5 1.2 0\n"
                        "%%+ procset Zentu_typography_LM5 1.0 0\n"
                        "%%+ procset Zentu_ColorImage_LM6 1.1 0\n"
                        "%%+ procset Zentu_Lineamentor_LM5 1.0 0\n",
    .includedProcsets = "%%IncludeResource: procset Zentu_level2_LM5 1.2 0\n"
                        "%%IncludeResource: procset Zentu_typography_LM5 1.0 0\n"
                        "%%IncludeResource: procset Zentu_ColorImage_LM6 1.1 0\n"
                        "%%IncludeResource: procset Zentu_Lineamentor_LM5 1.0 0\n",
    .initialization = "Zentu_level2_LM5 /initialize get exec\n"
                      "Zentu_Lineamentor_LM5_vars Zentu_Lineamentor_LM5 Zentu_typography_LM5 /initialize get exec\n"
                      "Zentu_ColorImage_LM6 /initialize get exec\n"
                      "Zentu_Lineamentor_LM5 /initialize get exec\n",
    .termination = "Zentu_Lineamentor_LM5 /terminate get exec\n"
                   "Zentu_ColorImage_LM6 /terminate get exec\n"
                   "Zentu_typography_LM5 /terminate get exec\n"
                   "Zentu_level2_LM5 /terminate get exec\n",
};

// Uses the same prolog resource as kLevelLM5, but also starts and ends Zentu_cshow, between the
// level2 and typography procsets. Since includedProcsets is empty, PsOutput::WriteProlog takes the
// resource even for a plain file.
constexpr FormatLevel kLevelLM6 = {
    .hasLayers = true,
    .prologResource = kPrologLM5,
    .suppliedProcsets = "%%DocumentSuppliedResources: procset Zentu_level2_LM5 1.2 0\n"
                        "%%+ procset Zentu_typography_LM5 1.0 1\n"
                        "%%+ procset Zentu_ColorImage_LM6 1.1 0\n"
                        "%%+ procset Zentu_Lineamentor_LM5 1.2 0\n"
                        "%%+ procset Zentu_cshow 2.0 8\n",
    .includedProcsets = "",
    .initialization = "Zentu_level2_LM5 /initialize get exec\n"
                      "Zentu_cshow /initialize get exec\n"
                      "Zentu_Lineamentor_LM5_vars Zentu_Lineamentor_LM5 Zentu_typography_LM5 /initialize get exec\n"
                      "Zentu_ColorImage_LM6 /initialize get exec\n"
                      "Zentu_Lineamentor_LM5 /initialize get exec\n",
    .termination = "Zentu_Lineamentor_LM5 /terminate get exec\n"
                   "Zentu_ColorImage_LM6 /terminate get exec\n"
                   "Zentu_typography_LM5 /terminate get exec\n"
                   "Zentu_cshow /terminate get exec\n"
                   "Zentu_level2_LM5 /terminate get exec\n",
};

const FormatLevel& FormatLevel::Of(WriteMode mode)
{
    // Goes by the numeric order of WriteMode, highest first, so a new mode's value decides its
    // level. kWriteLM4 (4) falls through to kLevelLM3, kWriteLM55 (7) gets kLevelLM5, and printing
    // (12) and the two document modes (14 and 15) count as kLevelLM6.
    return mode >= kWriteLM6 ? kLevelLM6 : mode >= kWriteLM5 ? kLevelLM5 : kLevelLM3;
}

// A number sets the code, and each name after it takes the next one: 128 is Adieresis, 129 Aring,
// 130 Ccedilla, and so on to caron at 255. A code without a glyph still needs its .notdef, as at
// 173 between dieresis and AE, or all later names would move down by one. The last line end keeps
// caron apart from the operator that WriteEncodings adds.
const std::string_view kReencodingVector =
    "39/quotesingle 96/grave 128/Adieresis/Aring/Ccedilla/Eacute/Ntilde/Odieresis\n"
    "/Udieresis/aacute/agrave/acircumflex/adieresis/atilde/aring/ccedilla/eacute\n"
    "/egrave/ecircumflex/edieresis/iacute/igrave/icircumflex/idieresis/ntilde\n"
    "/oacute/ograve/ocircumflex/odieresis/otilde/uacute/ugrave/ucircumflex\n"
    "/udieresis/dagger/degree/cent/sterling/section/bullet/paragraph/germandbls\n"
    "/registered/copyright/trademark/acute/dieresis/.notdef/AE/Oslash/.notdef\n"
    "/plusminus/.notdef/.notdef/yen/mu/.notdef/.notdef/.notdef/.notdef/.notdef\n"
    "/ordfeminine/ordmasculine/.notdef/ae/oslash/questiondown/exclamdown\n"
    "/logicalnot/.notdef/florin/.notdef/.notdef/guillemotleft/guillemotright\n"
    "/ellipsis/.notdef/Agrave/Atilde/Otilde/OE/oe/endash/emdash/quotedblleft\n"
    "/quotedblright/quoteleft/quoteright/divide/.notdef/ydieresis/Ydieresis\n"
    "/fraction/currency/guilsinglleft/guilsinglright/fi/fl/daggerdbl\n"
    "/periodcentered/quotesinglbase/quotedblbase/perthousand/Acircumflex\n"
    "/Ecircumflex/Aacute/Edieresis/Egrave/Iacute/Icircumflex/Idieresis/Igrave\n"
    "/Oacute/Ocircumflex/.notdef/Ograve/Uacute/Ucircumflex/Ugrave/dotlessi\n"
    "/circumflex/tilde/macron/breve/dotaccent/ring/cedilla/hungarumlaut/ogonek\n"
    "/caron\n";
