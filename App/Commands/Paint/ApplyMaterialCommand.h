#pragma once

#include "App/Commands/CommandTarget.h"
#include "App/Commands/NamedCommand.h"
#include "App/Commands/Paint/AppendedAttributes.h"
#include "App/Commands/Workspace.h"

#include <memory>
#include <vector>

class ArtGObject;
class ArtList;

enum MaterialField : uint32_t {
    kMaterialFill = 0x1,
    kMaterialStroke = 0x2,
    kMaterialShader = 0x4,
    kMaterialAmbient = 0x8,
    kMaterialReflection = 0x10, // diffuse and specular
    kMaterialExponent = 0x20,
    kMaterialBlends = 0x40,
    kMaterialShade = 0x80,
    kMaterialLineWidth = 0x10000000,
};

// Between the fields each colour has a bit for each of its inks: cyan, which is the tone of a gray too, magenta,
// yellow, black, and the tint of a custom colour. They are these, shifted by kInksPerColor times the number of its
// slot.
constexpr uint32_t kCyanBit = 0x100, kAllInks = 0x1F00;
constexpr int kInksPerColor = 5;

// Paints the selected surfaces or art with new attributes that have some fields of a material. What is made next is
// painted so, too, but without dashes. It is refused when nothing that is selected takes paint, or all has it already.
class ApplyMaterialCommand : public NamedCommand {
public:
    // As the source: each part keeps the rest of the paint that it has. Where the fields name some inks of a colour,
    // the others are part of that rest.
    static constexpr int32_t kPerPart = INT32_MIN;

    // `fields` are of MaterialField. The other fields are those of the table's entry `sourceIndex`.
    ApplyMaterialCommand(CommandTarget target, PaintAttributeTable& table, const PaintAttribute& material,
                         uint32_t fields, int32_t sourceIndex);

    int Do() override;
    int Undo() override;
    int Redo() override;

private:
    struct ArtPaint {
        int32_t index;
        uint32_t flags;
    };

    struct PreparedPlacement {
        ArtGObject* object;
        std::unique_ptr<ArtList> art;
        std::unique_ptr<ArtList> replacementArt;
    };

    int SavePaint();
    void RestorePaint();
    int NumberSources(IntList& sources, IntList& numbers) const;
    PaintAttribute* NewAttributeFrom(int32_t source) const;
    int AppendPaintFrom(const IntList& sources);
    bool IsLike(int32_t index, int32_t other) const; // entries of the table
    bool HasRepainted(const IntList& indexes);
    int TakeColor(ColorSlot slot, ColorValue& color, const ColorValue& wanted) const;
    void Paint(IntList& indexes) const;
    int PreparePlacedArt();
    int Prepare(ArtGObject& placed);
    void ExchangePlacedArt();
    bool TellWindows(const IntList& from, const IntList& to) const;

    const CommandTarget target;
    const PaintAttribute material;
    const uint32_t fields;
    const int32_t sourceIndex;
    AppendedAttributes appended;
    int32_t entryForNext = 0; // of these
    IntList oldIndexes;       // of the selected parts, in their order
    IntList newIndexes;       // likewise
    // Masks are not painted as their attributes say, nor need the paths of a compound be painted like it.
    CursorList<ArtPaint> oldArtPaint;
    std::vector<PreparedPlacement> placements; // what the selected artwork has not got, now or while this is undone
    int32_t oldCurrentIndex = 0;
};
