#pragma once

#include <filesystem>
#include <gtest/gtest.h>
#include <string>
#include <sys/stat.h>
#include <unistd.h>

// While it exists, the folder takes no new files. The administrator may write anywhere, so the test is somebody else
// meanwhile.
class ReadOnlyFolder {
public:
    explicit ReadOnlyFolder(std::string path, mode_t permissionOfFiles = 0444) : path(std::move(path))
    {
        for (const auto& file : std::filesystem::directory_iterator(this->path))
            EXPECT_EQ(chmod(file.path().c_str(), permissionOfFiles), 0);
        EXPECT_EQ(chmod(this->path.c_str(), 0555), 0);
        EXPECT_EQ(setresuid(someone, someone, user), 0);
    }
    ~ReadOnlyFolder()
    {
        EXPECT_EQ(setresuid(user, user, user), 0);
        EXPECT_EQ(chmod(path.c_str(), 0700), 0);
    }

private:
    static constexpr uid_t kAdministrator = 0, kNobody = 65534;
    const std::string path;
    const uid_t user = getuid(), someone = user == kAdministrator ? kNobody : user;
};
