/*
 * Reduces a colour to what the program can express and writes the operator that sets it. The
 * constructor settles whether the colour goes out as a named ink or as plain components, and
 * comparing and writing rely on that choice.
 */
#include "Graphics/PostScript/PSColor.h"

#include "Graphics/Color/SpotColor.h"
#include "Graphics/Images/PVXImageRecord.h"
#include "Graphics/PostScript/PSWriter.h"

#include <algorithm>
#include <cstring>

PSColor::PSColor(const PVXColor& color, const PVXLabCalibration* lab, const PVXMemRecord* memory) : memory(memory)
{
    if (color.model == kPVXCMYK && color.name && *color.name)
        name = static_cast<char*>(PVXNewPtr(memory, std::strlen(color.name) + 1));
    if (!name) {
        values = ProcessColorOf(color, lab);
        return;
    }
    // The ink's components are taken at full strength because its tint is written separately;
    // otherwise it would count twice.
    PVXColor fullStrength = color;
    fullStrength.tint = kFixedOne;
    values = ProcessColorOf(fullStrength, lab);
    values.tint = std::clamp(color.tint, 0, kFixedOne);
    values.name = std::strcpy(name, color.name);
}

PSColor::PSColor(const PSColor& other) : memory(other.memory), name(other.name), values(other.values)
{
    // Each copy takes a share in the block, which its destructor gives back.
    if (name)
        PVXSharePtr(name);
}

bool PSColor::operator==(const PSColor& other) const
{
    return values.model == other.values.model && values.tint == other.values.tint &&
           std::ranges::equal(values.component, other.values.component) &&
           std::strcmp(values.name, other.values.name) == 0;
}

void PSColor::Write(PSWriter& writer) const
{
    // This must precede the bracket, since the procedures may be written here. A named ink then
    // gives, for instance, "[0 1 0 0 (Ink)] 0.5 setcustomcolor".
    if (values.model == kPVXCMYK)
        writer.EnsureProcset();
    if (name)
        writer.Text("[");
    for (int i = 0; i < ComponentsOf(values.model); ++i)
        writer.Number(values.component[i]);
    if (name)
        writer.String(name).Text("] ").Number(values.tint).Text("setcustomcolor\n");
    else
        writer.Text(values.model == kPVXGray  ? "setgray\n"
                    : values.model == kPVXRGB ? "setrgbcolor\n"
                                              : "setcmykcolor\n");
}
