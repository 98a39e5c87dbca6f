#pragma once

#include "App/Art/ColorValue.h"

// The shading models.
enum Shader { kShadePhong = 0, kShadeMetal = 1, kShadeFlat = 2, kShadeDiffuse = 3 };

// The complete look of a surface or an art object: its colours, the form of its stroke, and how it takes
// the light.
class PaintAttribute : public Pooled<PaintAttribute, 100, 100> {
public:
    static constexpr int32_t kMostDashes = 6;
    static constexpr int32_t kMostBlends = 256;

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

    // Dashes and gaps in turn. No more than kMostDashes are taken.
    void SetDash(float phase, const float* lengths, int32_t count);
    void GetDash(float& phase, float* lengths, int32_t& count) const;
    int32_t DashCount() const { return dashCount; }
    const float* DashLengths() const { return dashLengths; }
    float DashPhase() const { return dashPhase; }

    void SetShader(int32_t model); // the nearest there is
    int32_t GetShader() const { return shader; }
    void SetBlends(int32_t steps); // up to kMostBlends
    int32_t GetBlends() const { return nBlends; }

    // Exactly equal in everything but the marks. The names count.
    bool Equals(const PaintAttribute& other) const;
    uint32_t Hash() const; // the same for equal attributes

    ColorValue fillColor;
    ColorValue strokeColor;
    ColorValue shadeColor; // of the side that gets no light
    int32_t lineCap;
    int32_t lineJoin;
    float lineWidth;
    float flatness;
    float miterLimit;
    float rgbFactor; // only documents of the first format have it
    float ks;        // how much light is reflected specularly, diffusely and from all around
    float kd;
    float ka;
    int32_t Sp;     // specular exponent
    uint32_t marks; // kAttributeInUse
    enum Mark : uint32_t { kAttributeInUse = 0x1 };

private:
    void CopyNumbersFrom(const PaintAttribute& other);

    float dashPhase;
    float dashLengths[kMostDashes];
    int32_t dashCount;
    int32_t nBlends; // steps of the shading; below 1 the renderer chooses
    int32_t shader;
    char* name = nullptr; // owned
};
