#pragma once

#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Geometry/Vector3.h"

#include <vector>

class Light;
class Matrix4;

// Shade values run from 0, no light, to just below this. Under the Phong model the upper half is highlight.
constexpr int32_t kShadeRange = 4000;

// The direction v after it has bounced off a surface with that unit normal.
Vector3 ReflectVector(const Vector3& v, const Vector3& normal);

// Turns a paint attribute, a normal and the lights into a shade value, and that into a colour. Every light
// shines from far away. Vectors lie in view space and have length 1; a highlight direction may be zero.
//
// Whatever makes a colour or a ramp of an attribute takes that attribute up; ShadeColor and the ramp belong to the one
// taken up last.
class ShadeContext : public Allocated {
public:
    ShadeContext() = default;
    ShadeContext(const ShadeContext&) = delete;
    ShadeContext& operator=(const ShadeContext&) = delete;
    ~ShadeContext();

    // Copies the lights, turned by the matrix if there is one. Answers 1, and has no lights, without memory.
    int SetupLights(const PtrList<Light>& sceneLights, const Matrix4* turn);
    void SetAttrList(PaintAttributeTable* table, bool owns);

    // --- The attributes
    const PaintAttribute& AttributeAt(int32_t index) const { return (*attributes)[index]; }
    const ColorValue& FillColorOf(int32_t index) const { return AttributeAt(index).fillColor; }
    const ColorValue& StrokeColorOf(int32_t index) const { return AttributeAt(index).strokeColor; }
    const ColorValue& ShadeColorOf(int32_t index) const { return AttributeAt(index).shadeColor; }
    int32_t ShaderOf(int32_t index) const { return AttributeAt(index).GetShader(); }
    int32_t BlendStepsOf(int32_t index) const { return AttributeAt(index).GetBlends(); }
    bool IsUniformColor(int32_t index) const; // the light changes nothing

    // --- A point of a surface: its shade value, its colour, and the colour that other paint has there
    float ColorAtPatch(int32_t index, const Vector3& normal, const Vector3& highlight) const;
    ColorValue ColorAt(int32_t index, const Vector3& normal, const Vector3& highlight = {});
    ColorValue ColorAtVertex(int32_t index, const ColorValue& fill, const Vector3& normal,
                             const Vector3& highlight = {});

    // --- The colour of a shade value. Metal has no rule of its own here and keeps the fill.
    ColorValue ShadeColor(float value, const ColorValue& fill) const;
    ColorValue ShadeColorDefault(float value) const { return ShadeColor(value, fillColor); }

    // --- The ramp: the upper ends of that many equal bands of shade values
    void ComputeRamp(int32_t index, int32_t steps);
    int32_t FindRampIndex(float value) const; // the band that holds it; 0 without a ramp
    float RampValueAt(int32_t band) const;    // behind the last band, the highest shade value

private:
    struct Lamp {
        Vector3 direction; // towards the light
        float intensity;
    };

    void TakeUp(int32_t index);
    float ShadeValue(const PaintAttribute& paint, const Vector3& normal, const Vector3& highlight) const;
    ColorValue ShadeDiffuse(float value, const ColorValue& fill, float fullLight) const;
    ColorValue ShadeHighlight(float value, const ColorValue& fill) const;

    PaintAttributeTable* attributes = nullptr;
    bool ownsAttributes = false;
    std::vector<Lamp, ModelAllocator<Lamp>> lights;
    int32_t rampSteps = 0;

    ColorValue fillColor;
    ColorValue shadeColor;
    int32_t model = kShadeDiffuse;
    float ka = 0;
    float kd = 0;
    float ks = 0;
};
