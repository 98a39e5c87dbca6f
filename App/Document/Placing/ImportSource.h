#pragma once

#include "App/Art/Lists/ArtList.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/IO/Streams/FileSpec.h"

#include <memory>
#include <string>

class RasterArt;

// What reading and placing answer.
enum ImportResult {
    kImported = 0,
    kImportNoMemory = 1,
    kImportRefused = 4, // nothing to place; the user has been told whatever there is to tell
};

// Where art comes from. Blocks and pictures stay their giver's, who keeps them until they have been read.
class ImportSource {
public:
    static ImportSource OfFile(const FileSpec& file, FourCharCode type); // type 0: whatever it holds
    static ImportSource OfArtworkText(GlobalHandle block);
    static ImportSource OfPicture(const RasterArt& picture);
    static ImportSource OfArt(const ArtList& art); // of the same document; it is copied at once

    // Once. The paint of the art is added to the table, and its custom colours to the table's dictionary.
    ImportResult Read(PaintAttributeTable& paint, std::unique_ptr<ArtList>& art);

    bool IsFile() const { return origin == kFile; }
    bool IsArtworkText() const { return origin == kText; }
    bool IsPasted() const { return origin == kText || origin == kPicture; }
    bool BringsNames() const; // LM text does; other art is given some where it is placed
    std::string FileName() const { return file.GetName(); }

private:
    enum Origin { kFile, kText, kPicture, kArt };

    explicit ImportSource(Origin origin) : origin(origin) {}

    ImportResult IdentifyFile();
    ImportResult ReadFile(PaintAttributeTable& paint, std::unique_ptr<ArtList>& art);

    Origin origin;
    FileSpec file;
    FourCharCode type = 0; // of the file
    GlobalHandle text = nullptr;
    const RasterArt* picture = nullptr;
    std::unique_ptr<ArtList> copies;
};
