#pragma once

#include "App/Art/ObjectExtension.h"
#include "App/Geometry/Vector3.h"

// How a box, cone, cylinder or sphere was made. Its dialog gives the value and the vectors their meaning.
class ParamExtension final : public ObjectExtension {
public:
    explicit ParamExtension(GeneratorKind kind, int32_t value = 0, const Vector3& a = {}, const Vector3& b = {})
        : ObjectExtension(kind),
          value(value),
          a(a),
          b(b)
    {
    }

    ParamExtension* Clone() const override;

    int32_t value;
    Vector3 a;
    Vector3 b;
};
