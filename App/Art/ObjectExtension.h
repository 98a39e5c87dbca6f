#pragma once

#include "App/System/PtrList.h"

class ArtList;
class BaseObject;
class DocumentWindow;
class NativeReader;
class OStrm3D;
class PaintAttributeTable;

// Which generator made an object.
enum GeneratorKind : int32_t {
    kGeneratorBox = 1,
    kGeneratorCone = 2,
    kGeneratorCylinder = 3,
    kGeneratorSphere = 4,
    kGeneratorRevolve = 5,
    kGeneratorExtrude = 6,
};

// What a generator keeps with the 3D object that it made, so that it can be opened on the object again. The
// object owns it.
class ObjectExtension : public Allocated {
public:
    using EditCallback = void (*)(ObjectExtension& extension, DocumentWindow& window, BaseObject& object);

    explicit ObjectExtension(GeneratorKind kind) : kind(kind) {}
    ObjectExtension(const ObjectExtension&) = delete;
    ObjectExtension& operator=(const ObjectExtension&) = delete;
    virtual ~ObjectExtension() = default;

    virtual ObjectExtension* Clone() const = 0; // null without memory

    // The paint attributes of the art that it holds: see Art.
    virtual int CollectAttrIndexes(IntList& /*list*/) const { return 0; }
    virtual void TakeAttrIndexes(const PaintAttributeTable* /*attributes*/, IntList& /*indexes*/) {}
    virtual void ShiftAttrIndexes(int32_t /*delta*/) {}
    virtual void SetAttrIndex(const PaintAttributeTable* /*attributes*/, int32_t /*index*/) {}
    // The profile as it was drawn, which collecting, taking and setting leave out; null where it is built as it is.
    virtual ArtList* GetDrawnArt() const { return nullptr; }

    // Its kind and its fields in a document; reading answers null for an object without one. (App/IO/Native)
    void Write(OStrm3D& stream, const PaintAttributeTable& attributes) const;
    static ObjectExtension* ReadNew(NativeReader& reader, PaintAttributeTable& attributes);

    void Edit(DocumentWindow& window, BaseObject& object)
    {
        if (editCallback)
            editCallback(*this, window, object);
    }

    const GeneratorKind kind;
    EditCallback editCallback = nullptr; // opens the generator on the object
};

// What opens a generator on the objects that were read from a file. The program sets it at its start.
inline ObjectExtension::EditCallback (*EditorOfGenerator)(GeneratorKind kind) = nullptr;
