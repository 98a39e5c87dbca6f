#pragma once

#include "PlugIns/Raster/Tables/Context.h"
#include "PlugIns/Raster/Tables/Table.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"

#include <gtest/gtest.h>
#include <vector>

// A context and a folder. At the end of a test all of the library's memory must be back.
class TableBench : public testing::Test {
protected:
    using Pixels = std::vector<NiRGBA8>;
    using Runs = std::vector<NiRGBA8Run>;

    static constexpr NiRGBA8 kRed{255, 0, 0, 255}, kGreen{0, 255, 0, 255}, kBlue{0, 0, 255, 255};

    TableBench();
    ~TableBench() override;

    // Runs of several lengths between single pixels, in few enough colours for a palette.
    static Pixels Pattern(NiExtent extent, bool withAlpha, int colors = 200);

    NiTableRef New(NiResidency residency = NiResidency::Memory);
    // In memory, or in the file `name` of the folder.
    NiTableRef Make(NiDataType type, NiExtent extent, NiOrganisation organisation = NiOrganisation::Array2D,
                    const char* name = "", const char* options = nullptr);
    // In memory, of any type of colour; a height of 0 makes a row.
    NiTableRef Image(const Pixels& pixels, NiExtent extent, NiDataType type = NiDataType::RGBA8);
    NiTableRef Pyramid(NiTable* image, const char* options = nullptr);
    NiTableRef BumpMap(NiTable* image, const char* options = nullptr);

    void Save(NiTable* source, NiOrganisation format, const char* name, const char* options = nullptr);
    NiStatus TryLoad(NiTableRef& table, NiDataType type, const char* name, const char* options = nullptr);
    NiTableRef Load(NiDataType type, const char* name, const char* options = nullptr);
    NiTableRef Open(NiDataType type, const char* name, const char* options = nullptr, int32_t mode = kNiOpenRead);
    // Damages the file and the options in many ways, and uses whatever still loads. The variable MUTATED_FILES
    // asks for more than the usual few.
    void LoadMutants(NiDataType type, const char* name, const char* options = "");

    // Of the current level, whatever type of colour the table has.
    static Pixels PixelsOf(NiTable* table);
    // Of a table in memory, with all its levels.
    static std::string BytesOf(const NiTable* table);

    template<class Element>
    static NiStatus Write(NiTable* table, NiPosition position, const std::vector<Element>& elements)
    {
        int32_t done;
        return table->rowWrite(table, position, int32_t(elements.size()), done, elements.data());
    }

    template<class Element>
    static std::vector<Element> Read(NiTable* table, NiPosition position, int32_t count, NiStatus expected = NI_OK)
    {
        std::vector<Element> elements(count);
        int32_t done = 0;
        EXPECT_EQ(table->rowRead(table, position, count, done, elements.data()), expected);
        elements.resize(done);
        return elements;
    }

    const int64_t bytesBefore = NiMemoryInUse().current;
    NiContext* context = nullptr;
    TemporaryFolder folder;
};
