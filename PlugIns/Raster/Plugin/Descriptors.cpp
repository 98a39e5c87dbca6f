/*
 * Turns a scene's lights and materials into short parameter texts and keeps a heap copy of each in
 * a list that owns it. The host walks the scene and calls a static callback, which gets the list
 * as `self` and passes the light or material on to a member that builds the text on the stack and
 * appends it. The scene's materials must go in first, since a text's place in the list is its
 * index; texture pairs and fillers are added behind them.
 */
#include "PlugIns/Raster/Plugin/Descriptors.h"

#include "PlugIns/Interface/ZVPaintSuites.h"
#include "PlugIns/Interface/ZVSceneSuites.h"
#include "PlugIns/Raster/Plugin/RasterHost.h"

#include <charconv>

namespace {

constexpr int kMostLights = 10;             // with the ambient one
constexpr int kMostAttributes = UINT16_MAX; // a polygon names one by 16 bits; every paste brings more

// Numbers have a point, whatever the locale.
class Text {
public:
    operator std::string_view() const { return {buffer, length}; }

    Text& operator<<(std::string_view words)
    {
        // copy() takes no more than the room that is left, so words that do not fit are cut off
        // and length stays within the buffer.
        length += words.copy(buffer + length, sizeof buffer - length);
        return *this;
    }
    Text& operator<<(int number) { return Put(number); }
    Text& operator<<(float number)
    {
        constexpr int kDecimals = 6;
        return Put(number, std::chars_format::fixed, kDecimals);
    }

private:
    Text& Put(auto... arguments)
    {
        // If a number does not fit, to_chars returns the end of the buffer as ptr, so length stops
        // at the buffer's size.
        length = std::to_chars(buffer + length, std::end(buffer), arguments...).ptr - buffer;
        return *this;
    }

    char buffer[512]; // holds eight of the longest numbers
    size_t length = 0;
};

const ZVAttrDictEntrySuite& Materials()
{
    return Host<ZVAttrDictEntrySuite>();
}

// Flat artwork, which has no entry, and flat paint have their own colour, whatever the light.
Text& WithFinish(Text& text, ZVAttrDictEntry* entry)
{
    constexpr float kShininessPerExponent = 0.01f;
    const int32_t shader = Materials().GetShader(entry);
    if (shader == kZVFlatShader)
        return text << " ks=0 kd=0 ka=1 sp=1";
    const float ambient = Materials().GetAmbient(entry);
    // Only the Phong shader gets a highlight. Ambient and diffuse share out 1: an ambient of 0.3
    // gives kd 0.7, and an exponent of 50 gives sp 0.5.
    return text << " ks=" << (shader == kZVPhongShader ? Materials().GetSpecular(entry) : 0) << " kd=" << 1 - ambient
                << " ka=" << ambient << " sp=" << float(Materials().GetSpecularExponent(entry)) * kShininessPerExponent;
}

} // namespace

// Strokes are not rendered; a surface that has one is half transparent instead.
float OpacityOf(ZVAttrDictEntry* entry)
{
    return !Materials().IsFilled(entry) ? 0 : Materials().IsStroked(entry) ? 0.5f : 1;
}

std::optional<FillColor> FillColorOf(ZVAttrDictEntry* entry)
{
    FillColor color;
    if (!Host<ZVLnmColorSuite>().GetRGB(Materials().GetFillColor(entry), &color.red, &color.green, &color.blue))
        return std::nullopt;
    return color;
}

DescriptorList::~DescriptorList()
{
    std::ranges::for_each(texts, NiFreeBytes);
}

NiStatus DescriptorList::Append(std::string_view text)
{
    NiText copy = NiCopyText(text);
    // The slot is made before the copy is released into it, so if there is no room the copy still
    // has its owner, which frees it.
    if (!copy || !texts.Append(nullptr))
        return NO_MEMORY;
    texts.back() = copy.release();
    return NI_OK;
}

NiStatus LightDescriptors::AddLightsOf(ZVObject* scene)
{
    if (const NiStatus status = Append("ambient color=1,1,1"))
        return status;
    return Objects().scene->SceneForEachLight(scene, RasterLightProc, this) ? NO_MEMORY : NI_OK;
}

int32_t LightDescriptors::RasterLightProc(ZVLight* light, void* self)
{
    return static_cast<LightDescriptors*>(self)->AddLight(light);
}

NiStatus LightDescriptors::AddLight(ZVLight* light)
{
    // A full list is no error: the ambient light and the first nine of the scene are kept, and the
    // rest are passed over.
    if (Count() == kMostLights)
        return NI_OK;
    ZVPoint3D direction;
    float level = 0;
    Host<ZVLightSuite>().GetDirection(light, &direction);
    Host<ZVLightSuite>().GetIntensity(light, &level);
    return Append(Text() << "infinite direction=" << direction.x << "," << direction.y << "," << direction.z
                         << " color=" << level << "," << level << "," << level);
}

NiStatus AttributeDescriptors::Add(std::string_view text)
{
    if (Count() < kMostAttributes)
        return Append(text);
    Log("Too many attrs\n");
    return FAILURE;
}

NiStatus AttributeDescriptors::AddAttributesOf(ZVObject* scene)
{
    return Objects().scene->SceneForEachAttribute(scene, RasterAttrProc, this) ? NO_MEMORY : NI_OK;
}

int32_t AttributeDescriptors::RasterAttrProc(ZVAttrDictEntry* entry, void* self)
{
    return static_cast<AttributeDescriptors*>(self)->AddAttribute(entry);
}

NiStatus AttributeDescriptors::AddAttribute(ZVAttrDictEntry* entry)
{
    constexpr FillColor kClear = {1, 1, 1}; // what shines through a surface takes its colour
    const std::optional<FillColor> fill = entry ? FillColorOf(entry) : kClear;
    if (!fill)
        return NO_MEMORY;
    Text text;
    text << "phong color=" << fill->red << "," << fill->green << "," << fill->blue << "," << OpacityOf(entry);
    return Add(WithFinish(text, entry));
}

NiStatus AttributeDescriptors::AddTexturedAttribute(ZVAttrDictEntry* entry, const char* tableName)
{
    // The colour refers to the entry right behind this one, which the next Add fills: with 7 texts
    // in the list, the material gets index 7 and names 8. Nothing may be appended between the two.
    const NiStatus status = Add(WithFinish(Text() << "phong color@" << Count() + 1, entry));
    return status ? status : Add(Text() << "texture name=" << tableName << " mappingMode=2 sampletype=0 blend=0 ");
}

NiStatus AttributeDescriptors::AddFiller(ZVAttrDictEntry* entry)
{
    // Two equal entries, as many as a texture takes, so that the indices of the textures after it
    // do not shift.
    const NiStatus status = AddAttribute(entry);
    return status ? status : AddAttribute(entry);
}
