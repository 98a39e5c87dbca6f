#pragma once

#include <string>

std::string FindBrowser(); // the path of the program that opens web pages; empty when there is none

// Starts the browser when it is not running. True when it has taken the address and come to the front.
bool OpenURLInBrowser(const std::string& url, const std::string& browserPath);

std::string ProgramOfCommand(std::string_view command); // without its quotes and its argument; empty for none
