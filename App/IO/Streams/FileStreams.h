#pragma once

#include "App/IO/Streams/FileSpec.h"
#include "App/IO/Streams/FileTypes.h"
#include "Platform/Kernel/Files/FileDraft.h"

#include <functional>

// The file of a FileSpec. Streams are never null: a file that can't be opened gives one in a failed state.

std::unique_ptr<std::istream> OpenFileStream(const FileSpec& file, FileStreamMode mode);
bool FileSpecExists(const FileSpec& file); // and can be read; neither makes nor changes it

FileStreamMode ModeOfType(FourCharCode type); // EPS files and metafiles are binary, all others text

// `write` fills the draft and answers a FailureCode, and so does this. By then the file is whole or as it was, so that
// nothing is at risk while the user reads about a failure, which the caller tells. `known` is how the program knows the
// file, and follows what this does to it.
constexpr int kFailNotWritable = -1; // nothing was touched
int WriteWholeFile(const FileSpec& file, const std::function<int(FileDraft& draft)>& write, FileState* known = nullptr);
