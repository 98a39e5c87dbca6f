#pragma once

#include <cstddef>
#include <string>

constexpr std::size_t kLongestObjectName = 31;

// The texts of kStringsObjectNames, after which new objects are named.
enum ObjectNameText {
    kNameOfBox = 1, // these six are the numbers of the generators
    kNameOfCone = 2,
    kNameOfCylinder = 3,
    kNameOfSphere = 4,
    kNameOfRevolution = 5,
    kNameOfExtrusion = 6,
    kNameOfPlacedArt = 7,
    kNameOfGroup = 8,
    kNameOfCompound = 9,
    kNameOfClipGroup = 10,
    kNameOfText = 12,
    kNameOfPath = 13,
    kNameOfPicture = 14,
    kNameOfUnknown = 15,
    kNameOfCopy = 16,
    kNameOfPolygon = 17,
    kNameOfPatchMesh = 18,
    kNameOfRegion = 19,
    kNameOfObject = 20,
};

std::string LoadObjectName(int text);
std::string DefaultObjectName(int text, int number); // the text and the number behind it
std::string DefaultNameFromString(int text);         // with the next of the program's serial numbers
// Raises the number at the end of the name, or gives it a 1. The name becomes no longer than it may be.
void AppendNumberToName(std::string& name);
