#pragma once

#include <string>

// Real path of the program that opens addresses with what the user has chosen for them; empty when there is none.
std::string AddressOpener();

// Shows the address in the user's browser. Without a scheme it is one of the web.
bool OpenAddress(const std::string& address);

std::string FileAddress(const std::string& realPath); // "file://..."

// The file at an anchor, which openers of files tend to drop: the browser itself gets it where it can be found.
bool OpenPage(const std::string& realPath, const std::string& anchor);
