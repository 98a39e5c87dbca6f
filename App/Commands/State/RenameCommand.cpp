/*
 * Both directions hand the name to GiveName and pass its result on; the old name is copied at
 * construction, before Do can change it.
 */
#include "App/Commands/State/RenameCommand.h"

#include "App/Art/ObjectNames.h"
#include "App/Commands/Structure/NewNames.h"
#include "App/Geometry/BaseObject.h"

RenameCommand::RenameCommand(BaseObject& object, const std::string& name)
    : NamedCommand(kUndoRename, kCmdUndoable | kCmdNamesChanged),
      object(object),
      oldName(object.NameOrEmpty()),
      newName(name.substr(0, kLongestObjectName))
{
}

int RenameCommand::Do()
{
    return GiveName(object, newName.c_str());
}

int RenameCommand::Undo()
{
    return GiveName(object, oldName.c_str());
}
