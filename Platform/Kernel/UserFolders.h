#pragma once

#include <string>

// Folders of the user's own that hold this program's files, made when they are missing; nobody else can enter them.
// Empty when there is none.
std::string UserConfigFolder();  // settings
std::string UserRuntimeFolder(); // what running instances share; gone after the session
