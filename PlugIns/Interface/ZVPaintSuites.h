#pragma once

#include "PlugIns/Interface/ZVTypes.h"

// Colours, and the materials of a scene. Components run from 0 to 1.

enum ZVColorKind : int16_t { kZVProcessColor = 1, kZVCustomColor = 2, kZVGrayColor = 3, kZVNoColor = 4 };

struct ZVLnmColorSuite {
    static constexpr char kName[] = "ZV LnmColor Interface";
    static constexpr int32_t kVersion = kZVSuiteVersion;

    void (*SetKind)(ZVColor* color, int16_t kind);
    int16_t (*GetKind)(const ZVColor* color); // kZVNoColor for null
    void (*SetTint)(ZVColor* color, float tint);
    float (*GetTint)(const ZVColor* color);
    void (*SetCyan)(ZVColor* color, float cyan);
    float (*GetCyan)(const ZVColor* color);
    void (*SetMagenta)(ZVColor* color, float magenta);
    float (*GetMagenta)(const ZVColor* color);
    void (*SetYellow)(ZVColor* color, float yellow);
    float (*GetYellow)(const ZVColor* color);
    void (*SetBlack)(ZVColor* color, float black);
    float (*GetBlack)(const ZVColor* color);
    void (*SetGray)(ZVColor* color, float level);
    float (*GetGray)(const ZVColor* color);
    void (*SetRGB)(ZVColor* color, float red, float green, float blue);
    int32_t (*GetRGB)(const ZVColor* color, float* red, float* green, float* blue); // 1, or 0 on failure
    int32_t (*SetName)(ZVColor* color, const char* name);                           // 0, or 1 on failure
    int32_t (*GetName)(const ZVColor* color, char* buffer);                         // the same; of 32 bytes
    int32_t (*IsBlack)(const ZVColor* color);
    int32_t (*IsWhite)(const ZVColor* color);
    int32_t (*Equal)(const ZVColor* a, const ZVColor* b);
};

enum ZVShader : int32_t { kZVPhongShader = 0, kZVMetalShader = 1, kZVFlatShader = 2, kZVDiffuseShader = 3 };

// An entry that stands in a dictionary must not be changed.
struct ZVAttrDictEntrySuite {
    static constexpr char kName[] = "ZV AttrDictEntry Interface";
    static constexpr int32_t kVersion = kZVSuiteVersion;

    ZVAttrDictEntry* (*NewEntry)();
    void (*DisposeEntry)(ZVAttrDictEntry* entry);
    void (*SetFillColor)(ZVAttrDictEntry* entry, const ZVColor* color);
    ZVColor* (*GetFillColor)(ZVAttrDictEntry* entry); // the entry's own, not a copy
    void (*SetStrokeColor)(ZVAttrDictEntry* entry, const ZVColor* color);
    ZVColor* (*GetStrokeColor)(ZVAttrDictEntry* entry);
    void (*SetShadeColor)(ZVAttrDictEntry* entry, const ZVColor* color);
    ZVColor* (*GetShadeColor)(ZVAttrDictEntry* entry);
    int32_t (*IsFilled)(const ZVAttrDictEntry* entry);
    int32_t (*IsStroked)(const ZVAttrDictEntry* entry);
    void (*SetNoFill)(ZVAttrDictEntry* entry);
    void (*SetNoStroke)(ZVAttrDictEntry* entry);
    void (*SetSpecularExponent)(ZVAttrDictEntry* entry, int32_t exponent); // 0 is ignored
    int32_t (*GetSpecularExponent)(const ZVAttrDictEntry* entry);
    void (*SetBlendCount)(ZVAttrDictEntry* entry, int32_t count);
    int32_t (*GetBlendCount)(const ZVAttrDictEntry* entry);
    void (*SetAmbient)(ZVAttrDictEntry* entry, float ka);
    float (*GetAmbient)(const ZVAttrDictEntry* entry);
    void (*SetDiffuse)(ZVAttrDictEntry* entry, float kd);
    float (*GetDiffuse)(const ZVAttrDictEntry* entry);
    void (*SetSpecular)(ZVAttrDictEntry* entry, float ks);
    float (*GetSpecular)(const ZVAttrDictEntry* entry);
    void (*SetShader)(ZVAttrDictEntry* entry, int32_t shader);
    int32_t (*GetShader)(const ZVAttrDictEntry* entry); // kZVFlatShader for null
    void (*SetLineCap)(ZVAttrDictEntry* entry, int32_t cap);
    int32_t (*GetLineCap)(const ZVAttrDictEntry* entry); // 1 for null, as is the join
    void (*SetLineJoin)(ZVAttrDictEntry* entry, int32_t join);
    int32_t (*GetLineJoin)(const ZVAttrDictEntry* entry);
    void (*SetLineWidth)(ZVAttrDictEntry* entry, float width);
    float (*GetLineWidth)(const ZVAttrDictEntry* entry);
    void (*SetFlatness)(ZVAttrDictEntry* entry, float flatness);
    float (*GetFlatness)(const ZVAttrDictEntry* entry);
    void (*SetMiterLimit)(ZVAttrDictEntry* entry, float limit);
    float (*GetMiterLimit)(const ZVAttrDictEntry* entry);
    void (*SetDash)(ZVAttrDictEntry* entry, const float* offset, const float* lengths, int32_t count); // up to six
    void (*GetDash)(const ZVAttrDictEntry* entry, float* offset, float* lengths, int32_t* count);
    int32_t (*Equal)(const ZVAttrDictEntry* a, const ZVAttrDictEntry* b);
};

struct ZVAttrDictSuite {
    static constexpr char kName[] = "ZV AttrDict Interface";
    static constexpr int32_t kVersion = kZVSuiteVersion;

    // Takes the entry and answers its index. When there is an equal one already, or no room (then the answer is 0), it
    // is disposed and the pointer set to null.
    int32_t (*AddEntry)(ZVAttrDict* dictionary, ZVAttrDictEntry** entry);
    ZVAttrDictEntry* (*GetCurrentEntry)(ZVAttrDict* dictionary);
    ZVAttrDict* (*GetDocumentAttrDict)(); // null unless the current window is a document's
};
