/*
 * Works out where the program's own files lie and stores the results in dataFiles. File names come
 * from the string resources, so these must be loadable before PreferenceFilePath is called.
 */
#include "App/Framework/Application/DataFiles.h"

#include "App/Framework/Services/UIStrings.h"
#include "App/IO/Streams/FileStreams.h"
#include "Platform/Kernel/Files/Paths.h"
#include "Platform/Kernel/Files/UserFolders.h"
#include "Platform/Kernel/Modules/Modules.h"
#include "Resources/StringIds.h"

std::string ProgramFilePath()
{
    // Starts empty, so a failed call gives an empty path.
    char path[kLongestPath] = "";
    GetModuleFileNameA(nullptr, path, sizeof path);
    return path;
}

std::string ProgramFolder()
{
    return FolderPart(ProgramFilePath());
}

std::string UserFolder()
{
    const std::string folder = UserConfigFolder();
    return folder.empty() ? ProgramFolder() : ProgramPath(folder) + '\\';
}

static FileSpec FileIn(const std::string& folder, int name)
{
    return FileSpec(ProgramPath(FindPath((folder + LoadUIString(kStringsFileNames, name)).c_str())).c_str());
}

void PreferenceFilePath()
{
    // A valid preferences entry marks all the names as set.
    if (dataFiles.preferences.isValid)
        return;
    const std::string user = UserFolder(), program = ProgramFolder();
    dataFiles.preferences = FileIn(user, kFileNamePreferences);
    dataFiles.userColors = FileIn(user, kFileNameUserColors);
    dataFiles.programColors = FileIn(program, kFileNameFactoryColors);
    dataFiles.help = FileIn(program + LoadUIString(kStringsFileNames, kFileNameHelpFolder) + '\\', kFileNameHelp);
    // The help folder is tried first; if the file is not there, the one directly beside the
    // program is named, whether it exists or not.
    if (!FileSpecExists(dataFiles.help))
        dataFiles.help = FileIn(program, kFileNameHelp);
}
