#pragma once

#include "App/Scene/ParamExtension.h"

#include <optional>
#include <span>
#include <string>

class Command;
class Object3D;
struct IntPoint;

// The `value` of a primitive's record: which of the two sets of fields gives its size.
enum PrimitiveMode : int32_t { kFreeSizes = 0, kLinkedSizes = 1 };

// A field of a primitive's dialog, and the extents that it gives.
struct SizeField {
    enum Axes { kX = 1, kY = 2, kZ = 4 };
    enum Measure { kExtent = 1, kRadius = 2 }; // the extent is that many times the field's value

    bool Gives(int axis) const { return axes & (1 << axis); }
    float ValueFor(const Vector3& size) const; // by the first of its axes

    int item;
    int label;
    PrimitiveMode mode;
    int axes;
    Measure measure;
    float initialValue; // points
    int rangeMessage;   // a RangeString
};

// All in which the tools and dialogs of box, sphere, cone and cylinder differ.
struct PrimitiveForm {
    struct Extent {
        Vector3 centre, size;
    };
    struct Items {
        int linkedButton, freeButton, nameLabel, name;
        std::span<const SizeField> sizes;
    };

    static const PrimitiveForm& OfKind(GeneratorKind kind); // these two only of a primitive
    static const PrimitiveForm& OfTool(int32_t tool);

    PrimitiveMode ModeFor(const Vector3& size) const; // linked when those fields can give it
    // The object, which it replaces, may be null, and a new one's name empty. Null without memory, as the user is told.
    Command* NewCommand(DocumentWindow& document, PrimitiveMode mode, const Extent& extent, Object3D* object,
                        const std::string& name) const;

    GeneratorKind kind;
    int32_t tool;
    uint16_t templateId;
    Items items;
    bool remembersMode; // otherwise the dialog of a new one starts with linked sizes
    bool (*isLargeEnough)(const Vector3& draggedSize);
    std::optional<Extent> (*drag)(DocumentWindow& document, const IntPoint& press); // none after a mere click
    Command* (*makeCommand)(DocumentWindow&, std::unique_ptr<ParamExtension>, Object3D*, const std::string&);
};
