#pragma once

#include "App/Commands/NamedCommand.h"

#include <string>

class BaseObject;

// Gives an object a name, cut to the length that names may have. The empty one takes its name away.
class RenameCommand : public NamedCommand {
public:
    RenameCommand(BaseObject& object, const std::string& name);

    int Do() override;
    int Undo() override;

private:
    BaseObject& object;
    const std::string oldName;
    const std::string newName;
};
