#pragma once

#include <string>

// The system learns which files are the program's: in the registry, and on the desktop. Failures are passed over.

// Acts on "-REGSERVER" or "-UNREGSERVER" and answers false: the program is to end. Otherwise it brings the registration
// up to date.
bool HandleRegistrationSwitch(const std::string& commandTail);

void RegisterFileTypes();
void UnregisterFileTypes();
bool IsFileTypeRegistrationCurrent();

std::string GetClassesRootKey(const std::string& key); // its default value; empty when it has none
