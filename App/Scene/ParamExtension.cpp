/*
 * The constructor takes the kind, value and vectors; the edit callback is copied afterwards.
 */
#include "App/Scene/ParamExtension.h"

ParamExtension* ParamExtension::Clone() const
{
    ParamExtension* const copy = new ParamExtension(kind, value, a, b);
    if (copy)
        copy->editCallback = editCallback;
    return copy;
}
