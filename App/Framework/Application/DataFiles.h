#pragma once

#include "App/IO/Streams/FileSpec.h"

#include <string>

// The files that the program has besides documents. What it writes lies in the user's own folder, what it only reads
// beside the program.
struct DataFiles {
    FileSpec preferences;
    FileSpec userColors;    // the custom colours as the user has changed them; read first
    FileSpec programColors; // those that the program comes with
    FileSpec help;
};

inline DataFiles dataFiles;

void PreferenceFilePath(); // names them, unless that was done before

std::string ProgramFilePath(); // of the executable

// Both end in a backslash.
std::string ProgramFolder();
std::string UserFolder(); // the program's when the user has none
