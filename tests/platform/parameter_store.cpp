/*
 * Checks that parameters survive in a text file that people may also edit. The fixture points the
 * GRABIX_PARAMETERS variable to a file in a temporary folder, so the tests share no values. Some
 * tests go through the functions for writing, reading and deleting alone, while others write the
 * file directly or compare its exact text.
 */
#include "platform/parameter_store.h"

#include <gtest/gtest.h>
#include <linux/capability.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>
#include <vector>

#include "platform/file.h"

class ParameterStore : public testing::Test {
protected:
    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("parameters" + std::to_string(getpid()));
    // The folders don't exist at first, so writeParameter() has to create them. The process number
    // keeps test programs that run at the same time apart.
    const std::filesystem::path file = folder / "below" / "parameters";

    void SetUp() override
    {
        // Copied into a string, because setenv() may invalidate the pointer.
        if (const char* set = std::getenv("GRABIX_PARAMETERS")) before = set;
        setenv("GRABIX_PARAMETERS", file.c_str(), 1);
    }
    void TearDown() override
    {
        // A variable that was set but empty ends up unset.
        before.empty() ? unsetenv("GRABIX_PARAMETERS") : setenv("GRABIX_PARAMETERS", before.c_str(), 1);
        std::filesystem::remove_all(folder);
    }

private:
    std::string before;
};

TEST_F(ParameterStore, StoresAnyNameAndValue)
{
    // These contain what has a meaning in the file: equals signs, brackets, line breaks, percent
    // signs and outer spaces. All 49 pairs are written before the first is read, so two pairs that
    // share an entry would be noticed.
    const std::string texts[] = {"Path To Camera Files", "",       "a=b",           "[Interfaces]",
                                 "two\r\nlines",         "100%41", " \xE7\x94\xBB "};
    for (const std::string& subkey : texts)
        for (const std::string& name : texts) ASSERT_TRUE(writeParameter(subkey, name, subkey + "|" + name));
    for (const std::string& subkey : texts)
        for (const std::string& name : texts) EXPECT_EQ(readParameter(subkey, name), subkey + "|" + name);
}

TEST_F(ParameterStore, DeletesOnlyASubkeyAndItsValues)
{
    writeParameter("", "name", "one");
    writeParameter("Interfaces", "name", "two");
    EXPECT_TRUE(deleteParameters("Interfaces"));
    EXPECT_TRUE(deleteParameters("Never there"));
    EXPECT_EQ(readParameter("Interfaces", "name"), std::nullopt);
    EXPECT_EQ(readParameter("", "name"), "one");
    EXPECT_EQ(readParameter("", "other"), std::nullopt);
}

TEST_F(ParameterStore, ReadsAFileWrittenByHand)
{
    std::filesystem::create_directories(file.parent_path());
    // The first equals sign ends the name, and a carriage return before the line break is dropped.
    // "[broken" starts no section, so `last` still belongs to Interfaces. The incomplete escape
    // "%4" is kept as it is.
    std::ofstream(file) << "# notes\nPath=/a=b\n\n[Interfaces]\r\n00001A2B=one.iif\r\n[broken\nlast=%4";
    EXPECT_EQ(readParameter("", "Path"), "/a=b");
    EXPECT_EQ(readParameter("Interfaces", "00001A2B"), "one.iif");
    EXPECT_EQ(readParameter("Interfaces", "last"), "%4");
}

TEST_F(ParameterStore, ChangesOnlyTheNecessaryLines)
{
    std::filesystem::create_directories(file.parent_path());
    std::ofstream(file) << "# notes\nb=1\n[Interfaces]\n# mine\nz=1\na=1";
    EXPECT_TRUE(writeParameter("Interfaces", "z", "2") && writeParameter("", "a", "3") &&
                writeParameter("New", "a", "4"));
    // The new `a` goes to the end of the unnamed section, although Interfaces has an `a` too. The
    // last line gets its missing line break before the new section follows.
    EXPECT_EQ(readFile(file), "# notes\nb=1\na=3\n[Interfaces]\n# mine\nz=2\na=1\n[New]\na=4\n");
}

TEST_F(ParameterStore, KeepsTheValuesOfAllConcurrentWriters)
{
    std::vector<std::thread> writers;
    for (int writer = 0; writer < 8; ++writer)
        writers.emplace_back([writer] {
            // The names don't overlap: writer 7 stores 35 to 39. A writer that saved an outdated
            // copy of the file would drop the values of others.
            for (int i = 0; i < 5; ++i) writeParameter("", std::to_string(writer * 5 + i), "written");
        });
    for (std::thread& writer : writers) writer.join();
    for (int i = 0; i < 40; ++i) EXPECT_EQ(readParameter("", std::to_string(i)), "written") << i;
}

TEST_F(ParameterStore, LeavesUnreadableFilesUnchanged)
{
    ASSERT_TRUE(writeParameter("", "old", "kept"));
    // Writing stays permitted. If the library took the unreadable file for an empty one, it would
    // lose the old value.
    std::filesystem::permissions(file, std::filesystem::perms::owner_write);
    std::thread([] {
        // An administrator can read the file in spite of its permissions, so this thread gives up these rights.
        __user_cap_header_struct thisThread = {_LINUX_CAPABILITY_VERSION_3, 0};
        __user_cap_data_struct none[_LINUX_CAPABILITY_U32S_3] = {};
        // The direct system call changes the calling thread alone, so the main thread keeps its
        // rights.
        ASSERT_EQ(syscall(SYS_capset, &thisThread, none), 0);
        EXPECT_FALSE(writeParameter("", "new", "value"));
        EXPECT_FALSE(deleteParameters("Interfaces"));
    }).join();
    std::filesystem::permissions(file, std::filesystem::perms::owner_all);
    EXPECT_EQ(readFile(file), "old=kept\n");
}

TEST_F(ParameterStore, ReportsFailuresToWrite)
{
    // Not even an administrator can create folders in /proc.
    setenv("GRABIX_PARAMETERS", "/proc/none/parameters", 1);
    EXPECT_FALSE(writeParameter("", "name", "value"));
    EXPECT_EQ(readParameter("", "name"), std::nullopt);
}
