#pragma once

// Windows and all that the user touches.
#include "Platform/User/Controls/Controls.h"
#include "Platform/User/Dialogs/Dialogs.h"
#include "Platform/User/Input/Input.h"
#include "Platform/User/Input/MessageLoop.h"
#include "Platform/User/Menus/Menus.h"
#include "Platform/User/Messages.h"
#include "Platform/User/Windows/Windows.h"
