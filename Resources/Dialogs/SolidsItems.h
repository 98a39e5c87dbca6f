/*
 * Numbers the controls of the dialogs for solids, so that the code and the resource source share
 * one set of values. The numbers start again in each enum, but the names share one scope, and the
 * source reader refuses a name that already has a number. It also needs each value written out,
 * one name to a line.
 */
#pragma once

// The items of the dialogs in Solids.rc, which reads this header too. 1 and 2 are OK and Cancel in the modal ones.

enum BoxItem {
    kBoxCubeButton = 3,
    kBoxCubeSize = 4,
    kBoxFreeButton = 5,
    kBoxWidthLabel = 6,
    kBoxWidth = 7,
    kBoxHeightLabel = 8,
    kBoxHeight = 9,
    kBoxDepthLabel = 10,
    kBoxDepth = 11,
    kBoxNameLabel = 12,
    kBoxName = 13,
    // Numbered last, while the other labels here come right before their fields.
    kBoxCubeSizeLabel = 14,
};

enum SphereItem {
    kSphereRoundButton = 3,
    kSphereRadiusLabel = 4,
    kSphereRadius = 5,
    kSphereOvalButton = 6,
    kSphereRadiusXLabel = 7,
    kSphereRadiusX = 8,
    kSphereRadiusYLabel = 9,
    kSphereRadiusY = 10,
    kSphereRadiusZLabel = 11,
    kSphereRadiusZ = 12,
    kSphereNameLabel = 13,
    kSphereName = 14,
};

// And of the cylinder.
enum ConeItem {
    kConeHeightLabel = 3,
    kConeHeight = 4,
    kConeRadiusLabel = 5,
    kConeRadius = 6,
    kConeRoundButton = 7,
    kConeOvalButton = 8,
    kConeOvalHeightLabel = 9,
    kConeOvalHeight = 10,
    kConeRadiusXLabel = 11,
    kConeRadiusX = 12,
    kConeRadiusZLabel = 13,
    kConeRadiusZ = 14,
    kConeNameLabel = 15,
    kConeName = 16,
};

enum ExtrudeItem {
    // Apply and Defaults hold the numbers that OK and Cancel have in the modal dialogs. This enum
    // leaves out 11 and 14, so don't loop over its range.
    kExtrudeApply = 1,
    kExtrudeDefaults = 2,
    kExtrudeDepthLabel = 3,
    kExtrudeDepth = 4,
    kExtrudeBevelButton = 5,
    kExtrudeInward = 6,
    kExtrudeOutward = 7,
    kExtrudeInwardPicture = 8,
    kExtrudeOutwardPicture = 9,
    kExtrudeBevelLabel = 10,
    kExtrudeNameLabel = 12,
    kExtrudeName = 13,
    kExtrudeProfileButton = 15,
    kExtrudeCapped = 16,
    kExtrudeOpen = 17,
    kExtrudeEndsLabel = 18,
    kExtrudeCappedPicture = 19,
    kExtrudeOpenPicture = 20,
};

enum RevolveItem {
    kRevolveApply = 1,
    kRevolveDefaults = 2,
    kRevolveProfileButton = 3,
    kRevolveAngleLabel = 4,
    kRevolveAngle = 5,
    kRevolveOpen = 6,
    kRevolveClosed = 7,
    kRevolveEndsLabel = 8,
    kRevolveOpenPicture = 9,
    kRevolveClosedPicture = 10,
    kRevolveDegreesLabel = 11,
    kRevolveNameLabel = 13,
    kRevolveName = 14,
};
