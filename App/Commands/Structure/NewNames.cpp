/*
 * Sets object names and finds out whether the name was really stored.
 */
#include "App/Commands/Structure/NewNames.h"

#include "App/Art/Artwork.h"
#include "App/Art/ObjectNames.h"

#include <cstring>

int GiveName(BaseObject& object, const char* name)
{
    object.SetName(name);
    // A null or empty name counts as success, whatever the object then holds.
    return name && *name && (!object.GetName() || std::strcmp(object.GetName(), name) != 0);
}

int GiveFreeName(BaseObject& object, Artwork& artwork, int text)
{
    const std::string name = artwork.MakeUniqueName(nullptr, text);
    return name.empty() || GiveName(object, name.c_str());
}

int NameNumberedFrom(BaseObject& piece, const char* base, int number)
{
    const std::string suffix = "-" + std::to_string(number);
    // The base gives way, not the number: with number 12, a base of the full length loses its last
    // three characters.
    const std::string name = std::string(base ? base : "").substr(0, kLongestObjectName - suffix.size()) + suffix;
    return GiveName(piece, name.c_str());
}
