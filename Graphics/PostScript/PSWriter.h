#pragma once

#include "Graphics/PostScript/PVXPSOutputRecord.h"
#include "Graphics/Raster/Matrix.h"

#include <string_view>

class PVXPort;

// The words of a PostScript program. A value is followed by a blank. What the output does not take is an error of the
// port, and the writing goes on.
class PSWriter {
public:
    PSWriter(PVXPort& port, PVXPSOutputRecord* output, PVXPSDevice* device) : port(port), output(output), device(device)
    {
    }

    PSWriter& Text(std::string_view text);
    PSWriter& Number(Fixed value); // with up to four decimals
    PSWriter& Point(const PVXPoint& point) { return Number(point.x).Number(point.y); }
    PSWriter& Integer(int64_t value);
    PSWriter& Boolean(bool value) { return Text(value ? "true " : "false "); }
    PSWriter& String(std::string_view text); // in its parentheses, without the blank
    PSWriter& Matrix(const PVXMatrix& matrix);
    PSWriter& MatrixWithoutTranslation(const PVXMatrix& matrix);
    void Binary(const uint8_t* bytes, int32_t count);

    // The length of the text that `write` would write.
    template<class Write>
    int64_t Measure(Write write)
    {
        measured = 0;
        isMeasuring = true;
        write();
        isMeasuring = false;
        return measured;
    }

    // Procset.cpp: before whatever needs PVXHeader, setcmykcolor, setcustomcolor, setoverprint or setstrokeadjust.
    PSWriter& EnsureProcset();

    PVXPort& port;
    PVXPSOutputRecord* const output;
    PVXPSDevice* const device;

private:
    PSWriter& Coefficient(const PVXMatrix& matrix, double value);
    PSWriter& OpenMatrix(const PVXMatrix& matrix);

    bool isMeasuring = false;
    int64_t measured = 0;
};

// Whether the value is written as 0.
bool IsWrittenAsZero(Fixed value);
