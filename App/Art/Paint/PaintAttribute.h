#pragma once

#include "App/Art/Paint/ColorValue.h"

class NativeReader;
class OStrm3D;

enum Shader { kShadePhong = 0, kShadeMetal = 1, kShadeFlat = 2, kShadeDiffuse = 3 };

// The numbers of a paint attribute. Those that size or choose something stay in their ranges.
class PaintSettings {
public:
    static constexpr int32_t kMostDashes = 6;
    static constexpr int32_t kMostBlends = 256;

    int32_t GetBlends() const { return nBlends; }
    void SetBlends(int32_t steps);
    int32_t GetShader() const { return shader; }
    void SetShader(int32_t model);
    int32_t DashCount() const { return dashCount; }
    float DashPhase() const { return dashPhase; }

    int32_t lineCap = 1;
    int32_t lineJoin = 1;
    float lineWidth = 1;
    float flatness = 1;
    float miterLimit = 4;
    float rgbFactor = 1; // only documents of the first format have it
    float ks = 0.6f;     // how much light is reflected specularly, diffusely and from all around
    float kd = 0.8f;
    float ka = 0.2f;
    int32_t Sp = 10; // specular exponent

protected:
    bool operator==(const PaintSettings&) const = default;

    int32_t nBlends = -1; // steps of the shading; below 1 the renderer chooses
    int32_t shader = kShadeDiffuse;
    float dashPhase = 0;
    int32_t dashCount = 0;
};

enum AttributeMark : uint32_t {
    kAttributeInUse = 0x1, // while unused attributes are sought
};

// The complete look of a surface or an art object: its colours, the form of its stroke, and how it takes
// the light.
class PaintAttribute : public Pooled<PaintAttribute, 100, 100, PaintSettings> {
public:
    PaintAttribute(); // white with a black stroke
    PaintAttribute(const PaintAttribute& other);
    ~PaintAttribute();
    PaintAttribute& operator=(const PaintAttribute& other);

    PaintAttribute* Clone() const;
    int AssignFrom(const PaintAttribute& other); // 1 when a name could not be kept

    void SetDefaults();      // all but the colours
    void SetDefaultColors(); // those of a new document's first attribute: light gray without a stroke

    int SetName(const char* text);               // 1 without memory; null and "" take the name away
    const char* GetName() const { return name; } // null without a name

    // Dashes and gaps in turn, up to kMostDashes.
    void SetDash(float phase, const float* lengths, int32_t count);
    void GetDash(float& phase, float* lengths, int32_t& count) const;
    const float* DashLengths() const { return dashLengths; }

    // Exactly equal in everything but the marks. The names count.
    bool Equals(const PaintAttribute& other) const;
    uint32_t Hash() const; // equal attributes have the same

    // Its record in a document (App/IO/Native)
    void WriteNative(OStrm3D& stream) const;
    void ReadNative(NativeReader& reader);

    bool HasPattern() const { return fillColor.pattern || strokeColor.pattern; }

    ColorValue fillColor;
    ColorValue strokeColor;
    ColorValue shadeColor; // of the side that gets no light
    uint32_t marks = 0;

private:
    float dashLengths[kMostDashes] = {};
    char* name = nullptr; // owned
};
