#pragma once

#include "App/IO/Streams/FileSpec.h"
#include "App/IO/Streams/FileTypes.h"
#include "Platform/Kernel/Files/Files.h"

// Streams on the file of a FileSpec. They are never null: a file that can't be opened gives a stream in a
// failed state. Text is written with CR LF and read with any line end.
std::unique_ptr<std::istream> OpenFileStream(const FileSpec& file, FileStreamMode mode);
// Replaces what is there. EPS files and metafiles are binary, all others text.
std::unique_ptr<std::ostream> OpenOutputStream(const FileSpec& file, FourCharCode type);

int DeleteFileSpecFile(const FileSpec& file); // 0 on success
bool FileSpecExists(const FileSpec& file);    // and can be read; neither makes nor changes it
