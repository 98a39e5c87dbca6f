#pragma once

#include <iosfwd>

class Application;
class CCDict;

// A file of custom colours is the smallest piece of artwork that declares them. New documents begin with the colours
// of the user's file, or with those of the program's when there is none.

void WriteColorFile(std::ostream& stream, const CCDict& colors); // inside a FailureTrap

// These tell the user what goes wrong; a file that was there then stays as it was.
void ExportColors(Application& owner, const CCDict& colors); // asks where, and proposes the user's file
void RestoreUserColorFile(Application& owner);               // if there is one, it gets the program's colours
