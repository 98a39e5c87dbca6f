#pragma once

#include "Platform/Kernel/Files/Files.h"

// Over what is there. The first thing that goes wrong, also as the file is closed, is put into `failure`, unless that
// tells of something already.
std::unique_ptr<std::ostream> NewOutputStream(const std::string& realPath, FileStreamMode mode, int& failure);
