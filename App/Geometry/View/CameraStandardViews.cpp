/*
 * Turns standard view numbers into angles and back, either by a close match in the table or by
 * coarse ranges of azimuth and elevation.
 */
#include "App/Geometry/View/Camera.h"

namespace {

bool Between(float value, double low, double high)
{
    return low < value && value < high;
}

} // namespace

ViewAngles Camera::GetStandardViewAngles(int view)
{
    return view >= 0 && view < kStandardViewCount ? StandardViewAngles[view] : ViewAngles{0, 0};
}

int Camera::FindStandardView(const ViewAngles& angles)
{
    // Differences are taken without wrapping at 360 degrees, and the first entry close enough in
    // both angles wins.
    int view = 0;
    while (view < kStandardViewCount &&
           !(std::fabs(angles.horizontal - StandardViewAngles[view].horizontal) < kSamePoint &&
             std::fabs(angles.vertical - StandardViewAngles[view].vertical) < kSamePoint))
        view++;
    return view;
}

int Camera::ClassifyViewAngles(const ViewAngles& angles)
{
    const float azimuth = angles.horizontal;
    const float elevation = angles.vertical;

    // The four views from above a corner, and the one between two of them.
    if (Between(elevation, 17.63, 27.37) && Between(azimuth, -67.5, -35.21))
        return 12;
    // The order of the tests matters: azimuth -40 at elevation 20 fits view 6 too, but has already
    // answered 12. At elevation 15 it gets here and answers 6.
    if (Between(elevation, 12.045, 27.37)) {
        if (Between(azimuth, -45, -13.28))
            return 6;
        if (Between(azimuth, -135, -103.28))
            return 8;
        if (Between(azimuth, 135, 166.78))
            return 7;
        if (Between(azimuth, 45, 76.78))
            return 9;
    }

    // The six sides.
    if (elevation > 45)
        return 4;
    if (elevation == 45 || elevation <= -45)
        return 5;
    if (Between(azimuth, -45, 45))
        return 0;
    if (Between(azimuth, 45, 135))
        return 3;
    // The back straddles the seam at 180 degrees, hence the two open ranges: 170 and -170 both
    // answer 1, while -90 answers 2.
    return azimuth > 135 || azimuth < -135 ? 1 : 2;
}
