#pragma once

#include "PlugIns/Metafile/Library/MetafileType.h"
#include "PlugIns/Metafile/Library/Types/MetafileField.h"

// The header, BeginGroup, the table of contents and declarations have no fields here, but code in the reader and the
// writer.
struct MetafileTypeEntry {
    enum Data { kRequired, kMayBeAbsent }; // then the object is the type's default, and has no numbers

    MetafileType code;
    std::string_view name; // in text
    MetafileFields fields = {};
    Data data = kRequired;
    bool isGeometry = false;
};

std::span<const MetafileTypeEntry> MetafileTypes();

// Both answer null for an unknown type.
const MetafileTypeEntry* MetafileFindTypeByCode(MetafileType code);
const MetafileTypeEntry* MetafileFindTypeByName(std::string_view name); // in any case

MetafileEnumTable MetafileHeaderFlags();
