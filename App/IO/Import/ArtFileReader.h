#pragma once

#include "App/IO/Import/ReadingStatus.h"

#include <iosfwd>
#include <memory>

class ArtList;
class PaintAttributeTable;

enum ImportOption : uint32_t {
    kImportCheckHeader = 0x1, // the stream stands at the start of a file
    kImportFlattenGroups = 0x2,
    kImportColorsOnly = 0x4, // the custom colours that the header lists, and no art
    kImportInDocument = 0x8, // one of many pieces of a file, none of which has gradients by right
};

// A reader of one format of artwork files.
class ArtFileReader {
public:
    virtual ~ArtFileReader() = default;

    // Reads from where the stream stands. `art` receives a new list, whose paint and custom colours the table
    // receives. `options` are of ImportOption, the answer is of ReadingStatus.
    virtual uint32_t Import(PaintAttributeTable& attributes, std::unique_ptr<ArtList>& art, std::istream& stream,
                            uint32_t options) = 0;
};
