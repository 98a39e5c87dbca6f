#pragma once

#include "PlugIns/Metafile/Library/Metafile.h"

#include <functional>

// 3DMF files as strings. Each call tests that the stream has been closed.

using MetafileObjects = std::vector<MetafileObject>;

constexpr MetafileEncoding kAllEncodings[] = {MetafileEncodingNative, MetafileEncodingSwapped, MetafileEncodingText};

// Until the visitor answers false. Answers the first error, of opening, reading or closing.
int32_t VisitMetafile(const std::string& content, const std::function<bool(MetafileObject& object)>& visit);

struct ReadMetafile {
    explicit ReadMetafile(const std::string& content, std::size_t mostObjects = SIZE_MAX);

    std::string Types() const; // their names, with blanks between them; ")" ends a container
    MetafileObjects All(MetafileType type) const;

    MetafileObjects objects;
    int32_t error = 0;
};

struct WrittenMetafile {
    WrittenMetafile(MetafileEncoding encoding, const MetafileObjects& objects, std::size_t room = SIZE_MAX);

    std::string content;
    int32_t error = 0; // the first
};

std::string Transcoded(const std::string& content, MetafileEncoding encoding);

// The text of a file with an object of every type, and of one that is unknown.
extern const std::string kEveryMetafileType;

// Spoils the samples at random, MUTATED_FILES times or `count`. `read` answers the error; both outcomes must occur.
void ReadMutatedMetafiles(const std::vector<std::string>& samples, int count,
                          const std::function<int32_t(const std::string& content)>& read);
