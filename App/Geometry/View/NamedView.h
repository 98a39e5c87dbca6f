#pragma once

#include "App/System/Allocation.h"

// A camera view that the user saved under a name. Angles are in degrees.
class NamedView : public Allocated {
public:
    static constexpr int kNameSize = 32; // with the closing zero

    NamedView* Clone() const { return new NamedView(*this); } // null without memory

    void SetA(float value) { lens = value; } // as Camera::SetLens takes it
    void SetB(float value) { azimuth = value; }
    void SetC(float value) { elevation = value; }
    void SetD(float value) { roll = value; }
    float GetA() const { return lens; }
    float GetB() const { return azimuth; }
    float GetC() const { return elevation; }
    float GetD() const { return roll; }

    void SetName(const char* text); // a name that is too long is cut off
    void GetName(char (&text)[kNameSize]) const;

private:
    float lens = 57;
    float azimuth = 0;
    float elevation = 0;
    float roll = 0;
    char name[kNameSize] = "";
};
