#pragma once

#include "Resources/Compiler/SourceReader.h"

// The packed resources of a source (ResourceTable.h): texts, menus, accelerators, dialogs, pictures and data.
std::string CompileResources(SourceReader& source);

// The bytes of one resource, whose number and type have been taken.
std::string CompileMenu(SourceReader& source);
std::string CompileAccelerators(SourceReader& source);
std::string CompileDialog(SourceReader& source);
std::string CompilePicture(SourceReader& source); // a PNG
std::string CompileCursor(SourceReader& source);  // a PNG, then the hot spot's x and y
std::string CompileData(SourceReader& source);    // files one behind the other, or numbers and texts
