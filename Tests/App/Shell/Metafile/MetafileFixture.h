#pragma once

#include "App/PlugIn/FileFormatRegistry.h"
#include "App/Scene/Objects/GObject.h"
#include "Tests/App/Shell/Mixed/MappedPictures.h"
#include "Tests/PlugIns/Metafile/MemoryMetafile.h"

// The whole program with its metafile plug-in.
class MetafileFixture : public MappedPictures {
public:
    uint32_t FormatInDialog();
    std::string Exported();                   // with the command; the content of the file
    KVErr Import(const std::string& content); // by the message, which no command sends
    KVErr Send(uint32_t option, std::ios& stream);

    GObject& Solid(int index) { return static_cast<GObject&>(Object(index)); }
    void Paint(Surface3D& surface, const ColorValue& fill);
    const ColorValue& FillOf(const Surface3D& surface);
    static Vector3 AsShown(const ColorValue& color); // red, green and blue, as its inks look on the screen
};
