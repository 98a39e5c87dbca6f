#pragma once

#include "PlugIns/Raster/Library/Scene/ShadeContext.h"
#include "PlugIns/Raster/Library/Scene/ShadeEnv.h"
#include "PlugIns/Raster/Shaders/ProcClasses.h"
#include "PlugIns/Raster/Shaders/Support/Arithmetic.h"
#include "PlugIns/Raster/Shaders/Support/ParamTable.h"

#include <functional>
#include <type_traits>

// A procedure class is written as a struct: its members are the parameters, with their defaults, and what is derived
// from them; its functions are named after the slots that it fills. NiClassOf makes the class record of it.
//
//     NiStatus Create();                                    makes the parameter table
//     NiStatus GetInfo(NiNeeds& needs);
//     NiStatus Shade(NiShadeContext&, Result* out, int n);  without `out` where Result is void
//
// The others take what their slot takes after the instance. One that cannot fail may answer nothing. Parameters keep
// the values that the descriptor gave them, so that Prepare can run again.
struct NiProcData {
    using Result = void;

    NiStatus Create() { return NiNewParamTable(*instance, {}); }
    void GetInfo(NiNeeds&) {}

    NiShadeEnv& Environment() const { return *instance->trace; }
    bool MayTraceRays() const { return !(instance->linkBits & NO_SECONDARY_RAYS); }

    NiProcInstance* instance = nullptr;
};

template<class Data>
struct NiSlotsOf {
    using Result = typename Data::Result;

    template<auto function, class... Arguments>
    static NiStatus Call(NiProcInstance& instance, Arguments... arguments)
    {
        const auto call = [&] { return std::invoke(function, static_cast<Data*>(instance.priv), arguments...); };
        if constexpr (std::is_void_v<decltype(call())>) {
            call();
            return NI_OK;
        } else {
            return call();
        }
    }

    static NiStatus Create(NiProcInstance& instance)
    {
        Data* const data = NiNew<Data>();
        if (!data)
            return NO_MEMORY;
        instance.priv = data;
        data->instance = &instance;
        const NiStatus status = data->Create();
        if (status)
            Free(instance);
        return status;
    }

    static NiStatus GetInfo(NiProcInstance& instance, NiNeeds& needs, NiParamType& resultType)
    {
        resultType = std::is_same_v<Result, NiColorSample> ? PT_COLOR_SAMPLE_ARRAY
                     : std::is_same_v<Result, float>       ? PT_FLOAT_ARRAY
                                                           : PT_NONE;
        return Call<&Data::GetInfo, NiNeeds&>(instance, needs);
    }

    static NiStatus Shade(NiProcInstance& instance, NiShadeContext& context, void* out, int count)
    {
        if constexpr (std::is_void_v<Result>)
            return Call<&Data::Shade, NiShadeContext&>(instance, context, count);
        else // a light can be linked to "before" or "after", where its colours have no place to go
            return out ? Call<&Data::Shade, NiShadeContext&>(instance, context, static_cast<Result*>(out), count)
                       : NI_OK;
    }

    static NiStatus Dispose(NiProcInstance& instance)
    {
        NiStatus status = NI_OK;
        if constexpr (requires { &Data::Dispose; })
            status = instance.priv ? Call<&Data::Dispose>(instance) : NI_OK;
        Free(instance);
        return status;
    }

    static void Free(NiProcInstance& instance)
    {
        NiDelete(static_cast<Data*>(std::exchange(instance.priv, nullptr)));
        NiFreeParamTable(instance);
    }
};

template<class Data>
consteval NiProcClass NiClassOf(const char* name)
{
    using Slots = NiSlotsOf<Data>;
    NiProcSlots slots = {
        .Create = Slots::Create, .GetInfo = Slots::GetInfo, .Dispose = Slots::Dispose, .Shade = nullptr};
    if constexpr (requires { &Data::Shade; })
        slots.Shade = Slots::Shade;

#define NI_FILL_SLOT(slot)                                                                                             \
    if constexpr (requires { &Data::slot; })                                                                           \
    slots.slot = Slots::template Call<&Data::slot>
    NI_FILL_SLOT(Prepare);
    NI_FILL_SLOT(LightDirection);
    NI_FILL_SLOT(Transform);
    NI_FILL_SLOT(ResetLight);
    NI_FILL_SLOT(Attenuate);
    NI_FILL_SLOT(GetLightFlags);
    NI_FILL_SLOT(GetColor);
    NI_FILL_SLOT(BeginShadowViews);
    NI_FILL_SLOT(NextShadowView);
#undef NI_FILL_SLOT
    if constexpr (requires { &Data::IsReentrant; })
        slots.IsReentrant = [](const NiProcInstance& instance) {
            return static_cast<const Data*>(instance.priv)->IsReentrant();
        };
    return {name, slots};
}
