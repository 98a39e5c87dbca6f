#pragma once

#include "PlugIns/Raster/Library/Scene/Procedure.h"

#include <array>
#include <initializer_list>

// A procedure keeps its parameters as plain members. Its table tells the descriptor's reader where they are.

using NiName = std::array<char, 64>; // with the terminator
using NiMatrix3 = std::array<float, 9>;

// A parameter that another procedure can be linked to.
struct NiLinkable {
    bool IsLinked() const { return record->link != nullptr; }

    const NiParamRecord* record = nullptr;
};

// One with a value for each sample of the batch.
template<class Value>
struct NiPerSample : NiLinkable {
    NiPerSample(const Value& everywhere = {}) { values.fill(everywhere); }

    const Value& operator[](int sample) const { return values[sample]; }

    std::array<Value, kNiBatch> values;
};

// Lets the procedure linked to a PARAM_ON_DEMAND fill it. Without one, the values stay.
NiStatus NiExecParamLink(const NiLinkable& param, NiShadeContext& context, int count);

// A row of a class's table. The parameter's type follows from that of the member.
struct NiParam {
    constexpr NiParam(const char* name, NiParamKind kind) : record{.name = name, .kind = kind} {}

    NiParam(const char* name, uint8_t& value) : NiParam(name, PT_BYTE, value) {}
    NiParam(const char* name, int16_t& value) : NiParam(name, PT_SHORT, value) {}
    NiParam(const char* name, int32_t& value) : NiParam(name, PT_INT, value) {}
    NiParam(const char* name, std::array<int32_t, 2>& value) : NiParam(name, PT_INT2, value) {}
    NiParam(const char* name, float& value) : NiParam(name, PT_FLOAT, value) {}
    NiParam(const char* name, NiVector2& value) : NiParam(name, PT_FLOAT2, value) {}
    NiParam(const char* name, NiVector& value) : NiParam(name, PT_FLOAT3, value) {}
    NiParam(const char* name, NiColor& value) : NiParam(name, PT_COLOR, value) {}
    NiParam(const char* name, NiColorSample& value) : NiParam(name, PT_COLOR_SAMPLE, value) {}
    NiParam(const char* name, NiMatrix3& value) : NiParam(name, PT_MATRIX3, value) {}
    template<size_t size>
    NiParam(const char* name, std::array<char, size>& text) : NiParam(name, PT_STRING, text)
    {
    }

    NiParam(const char* name, NiPerSample<float>& value, NiParamKind kind)
        : NiParam(name, PT_FLOAT_ARRAY, value.values, kind, &value)
    {
    }
    NiParam(const char* name, NiPerSample<NiColorSample>& value, NiParamKind kind)
        : NiParam(name, PT_COLOR_SAMPLE_ARRAY, value.values, kind, &value)
    {
    }
    // A second way to the colours of another parameter.
    NiParam(const char* name, NiLinkable& link, NiPerSample<NiColorSample>& shared)
        : NiParam(name, PT_COLOR_SAMPLE_ARRAY, shared.values, PARAM_BEFORE, &link)
    {
    }

    NiParamRecord record;
    void* storage = nullptr;
    NiLinkable* linkable = nullptr;

private:
    template<class Value>
    NiParam(const char* name, NiParamType type, Value& value, NiParamKind kind = PARAM_VALUE,
            NiLinkable* linkable = nullptr)
        : record{.name = name, .capacity = sizeof value, .type = type, .kind = kind},
          storage(&value),
          linkable(linkable)
    {
    }
};

// For procedures that run around this one and give it no value. Links of one kind run in the table's order.
constexpr NiParam kNiBefore("before", PARAM_BEFORE);
constexpr NiParam kNiAfter("after", PARAM_AFTER);

NiStatus NiNewParamTable(NiProcInstance& instance, std::initializer_list<NiParam> params);
void NiFreeParamTable(NiProcInstance& instance);
