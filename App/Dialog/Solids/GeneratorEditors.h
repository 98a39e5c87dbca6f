#pragma once

#include "App/Art/ObjectExtension.h"

// What opens the dialog or the palette of that generator on one of its objects.
ObjectExtension::EditCallback FindEditorOfGenerator(GeneratorKind kind);
