#pragma once

// Windows and all that the user touches.
#include "Platform/User/Controls.h"
#include "Platform/User/Dialogs.h"
#include "Platform/User/Input.h"
#include "Platform/User/Menus.h"
#include "Platform/User/MessageLoop.h"
#include "Platform/User/Messages.h"
#include "Platform/User/Windows.h"
