#pragma once

#include "Tests/Graphics/Lists/SamplePage.h"
#include "Tests/Graphics/Lists/StringStream.h"

#include <gtest/gtest.h>

// A PostScript document whose first page has begun; what is drawn on `page` goes there.
class PSDocument : public testing::Test {
protected:
    ~PSDocument() override { PVXDeletePSDevice(device); }

    // Since it was asked last, without the procset.
    std::string Written()
    {
        std::string text = stream.bytes.substr(std::exchange(seen, stream.bytes.size()));
        const std::string end = "%%EndResource\n";
        if (const size_t from = text.find("%%BeginResource"); from != std::string::npos)
            text.replace(from, text.find(end) + end.size() - from, "PROCSET ");
        return text;
    }

    Page page;
    FakeFont font;
    StringStream stream;
    PVXPSOutputRecord output = {&stream, kPVXPSColor, false, &stream};
    PVXPSDevice* device = PVXNewPSDevice(page.memory, &output);
    Detour detour{page, PVXBeginPSPage(device)};

private:
    size_t seen = 0;
};
