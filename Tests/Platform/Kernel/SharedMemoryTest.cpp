/*
 * Checks sections of shared memory that several processes open by one name. Children made with
 * fork open the same name, and GetLastError tells a section that was just made (0) from one that
 * was found (ERROR_ALREADY_EXISTS). Both tests first point XDG_RUNTIME_DIR at a fresh folder, so
 * nothing of another run is found. Children answer by exit status or through a pipe, because an
 * expectation that fails in a child would not reach the parent.
 */
#include "Platform/Kernel/SharedMemory.h"
#include "Platform/Kernel/LastError.h"
#include "Tests/Platform/Kernel/TemporaryFolder.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

constexpr const char* kName = "Test/Special.ipc";

// Runs in another process; its answer must be true.
template<class Function>
static void InAnotherInstance(Function function)
{
    // _exit runs no exit handlers and does not flush the output buffers copied from the parent,
    // which would print their content twice.
    if (fork() == 0)
        _exit(function() ? 0 : 1);
    int status = 0;
    wait(&status);
    // A child that crashes leaves a status other than 0 too, so this covers both a false answer
    // and a crash.
    EXPECT_EQ(status, 0);
}

TEST(SharedMemory, IsSeenByOtherInstancesUntilItsLastHandleIsClosed)
{
    const TemporaryFolder runtime;
    setenv("XDG_RUNTIME_DIR", runtime.Real("").c_str(), 1);
    const KernelHandle section = CreateFileMappingA(PAGE_READWRITE, 6, kName);
    ASSERT_NE(section, nullptr);
    EXPECT_EQ(GetLastError(), 0u);
    void* const view = MapViewOfFile(section, FILE_MAP_WRITE);
    // With its final zero the text fills the 6 bytes exactly.
    std::strcpy(static_cast<char*>(view), "hello");
    EXPECT_TRUE(UnmapViewOfFile(view));
    EXPECT_FALSE(UnmapViewOfFile(view));

    InAnotherInstance([] {
        // The size asked for differs from the section's 6 bytes; the name alone decides that it is
        // found.
        const KernelHandle other = CreateFileMappingA(PAGE_READWRITE, 4096, kName);
        const bool existed = GetLastError() == ERROR_ALREADY_EXISTS;
        const void* const seen = MapViewOfFile(other, FILE_MAP_READ);
        const bool isSame = existed && std::strcmp(static_cast<const char*>(seen), "hello") == 0;
        return isSame && CloseHandle(other); // the view stays until it is unmapped
    });

    const KernelHandle second = CreateFileMappingA(PAGE_READWRITE, 6, kName);
    EXPECT_EQ(GetLastError(), ERROR_ALREADY_EXISTS);
    CloseHandle(section);
    // Opens a further handle and closes it at once. The error is read after CloseHandle, which
    // therefore has to leave it as it was.
    CloseHandle(CreateFileMappingA(PAGE_READWRITE, 6, kName));
    EXPECT_EQ(GetLastError(), ERROR_ALREADY_EXISTS) << "one handle is left";
    CloseHandle(second);
    CloseHandle(CreateFileMappingA(PAGE_READWRITE, 6, kName));
    EXPECT_EQ(GetLastError(), 0u);

    InAnotherInstance(
        [] { return CreateFileMappingA(PAGE_READWRITE, 6, kName) != nullptr; }); // ends without closing it
    CloseHandle(CreateFileMappingA(PAGE_READWRITE, 6, kName));
    EXPECT_EQ(GetLastError(), 0u) << "of an instance that has crashed nothing is left";
}

TEST(SharedMemory, IsMadeByOneOfManyThatTryAtOnce)
{
    const TemporaryFolder runtime;
    setenv("XDG_RUNTIME_DIR", runtime.Real("").c_str(), 1);
    int results[2];
    ASSERT_EQ(pipe(results), 0);
    constexpr int kInstances = 8;
    for (int i = 0; i < kInstances; ++i)
        if (fork() == 0) {
            const KernelHandle section = CreateFileMappingA(PAGE_READWRITE, 100, kName);
            const char result = !section ? 'x' : GetLastError() == 0 ? 'n' : 'e';
            if (write(results[1], &result, 1) != 1)
                _exit(1);
            // Keeps the handle open while the others try. If the maker ended early, the section
            // would go with it and a second instance could answer 'n'.
            sleep(1);
            _exit(0);
        }
    std::string all(kInstances, ' ');
    // A read waits until some child has written, so the order of the letters is that of the
    // answers and only their counts can be checked.
    for (char& result : all)
        ASSERT_EQ(read(results[0], &result, 1), 1);
    EXPECT_EQ(std::count(all.begin(), all.end(), 'n'), 1) << all;
    EXPECT_EQ(std::count(all.begin(), all.end(), 'e'), kInstances - 1) << all;
    while (wait(nullptr) > 0)
        ;
    close(results[0]);
    close(results[1]);
}
