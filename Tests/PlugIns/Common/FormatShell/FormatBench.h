#pragma once

#include "PlugIns/Common/FormatShell/FormatErrors.h"
#include "PlugIns/Common/FormatShell/FormatShell.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"

#include <optional>
#include <vector>

// A host for one file-format plug-in, with a folder of its own. At its end nothing may be left over.
class FormatBench {
public:
    // What an import hands over, as it comes.
    struct Placed {
        LMRasterRecord record;
        LMFixedMatrix matrix;
        std::string rows;
        std::vector<int32_t> bandEnds;
    };
    // What an export is given.
    struct Source {
        int32_t width = 0, height = 0, resolution = 72;
        std::string pixels;
    };

    explicit FormatBench(const FormatPlugIn& plugIn);
    ~FormatBench();

    KVErr Send(const char* caller, const char* selector, KVMessageHeader& message);
    KVErr SendFile(const char* selector, const std::string& path, uint32_t option);
    KVErr Check(const std::string& content);
    KVErr Import(const std::string& content);
    KVErr ImportFile(const std::string& name) { return SendFile(kLMGoSelector, folder.Program(name), kLMImport); }
    KVErr Export(const std::string& name) { return SendFile(kLMGoSelector, folder.Program(name), kLMWrite); }

    void SetSource(int32_t width, int32_t height, const std::string& rgb);
    // Spoils the samples at random, MUTATED_FILES times or some thousand. An error must leave no picture.
    void ImportMutations(const std::vector<std::string>& samples);

    TemporaryFolder folder;
    std::optional<Placed> placed;
    Source source;
    std::string registered; // "name extension options"
    std::vector<int32_t> progressValues;
    int32_t cancelFrom = INT32_MAX;   // a value of the progress
    int64_t largestBlock = INT32_MAX; // also of a picture
    bool keepsPixels = true;
    std::string missingSuite;
    int suitesHeld = 0, blocksHeld = 0, progressDepth = 0;

private:
    const FormatPlugIn& plugIn;
};

// Runs of one byte between stretches of noise, as every compression has to meet them.
std::string MixedBytes(std::size_t count, uint32_t seed = 1);
