#pragma once

#include "Graphics/Lists/PVXStream.h"

// What is known of the printer's colours. From kPVXPSColor on it has them.
enum PVXPSColorLevel : int32_t { kPVXPSColorUnknown = -1, kPVXPSGrayOnly = 1, kPVXPSColor = 2 };

// Where a PostScript document goes. It is the client's, and outlives the device and the ports that write to it.
struct PVXPSOutputRecord {
    PVXStream* text;
    int32_t colorLevel;
    bool isBinary;     // else the samples of images go into the text, in hexadecimal
    PVXStream* binary; // for those samples; it continues the text
};

// A PostScript document: its page, and what has been sent to the printer for all pages.
class PVXPSDevice;

// The head of an owner's record of something that a document needs once: a font, a set of procedures.
struct PVXPSResource {
    const void* key; // compared by address
    // The printer is to lose the resource; with `keep` it does so without being told. The two words mean nothing.
    void (*flush)(PVXPSResource* resource, uintptr_t, uintptr_t, bool keep);
    void (*release)(PVXPSResource* resource); // at the document's end
};
