// Gives each test an empty folder for camera files, and boards of its choice. A test can simulate the start of another
// program.
#pragma once

#include <sys/resource.h>

#include <csignal>
#include <fstream>
#include <map>

#include <gtest/gtest.h>

#include "grabix/configuration.h"
#include "grabix/grabix.h"
#include "grabix/tools.h"
#include "simulator/control.h"
#include "tests/support/scratch.h"

namespace typeCode {
inline constexpr u32 tavik = 0x6011, relup = 0x6012, somav = 0x6014, gorup = 0x6016, hesk = 0x6017, nusto = 0x6022,
                     rusel = 0x6026;
}

// Replaces a part of a text everywhere. The text must contain the part.
inline std::string replaced(std::string text, const std::string& part, const std::string& replacement)
{
    // An empty `text` or a missing `part` gives npos at once. The expectation then fails, the loop
    // doesn't run, and the text comes back unchanged.
    std::size_t place = text.find(part);
    EXPECT_NE(place, text.npos) << part;
    // The search goes on behind the inserted text, so a replacement may contain the part itself.
    // For example, "a-a" with "a" replaced by "ab" becomes "ab-a", then the search from place 2
    // finds the second "a", and the result is "ab-ab".
    for (; place != text.npos; place = text.find(part, place + replacement.size()))
        text.replace(place, part.size(), replacement);
    return text;
}

class ConfigurationTest : public testing::Test {
protected:
    ConfigurationTest()
    {
        // The scratch folder belongs to the process, not to a test, so files of an earlier test
        // would still be here. They must go before the library starts again.
        std::filesystem::remove_all(folder);
        std::filesystem::remove(parameters);
        startWith({typeCode::rusel, typeCode::nusto});
    }
    ~ConfigurationTest() override
    {
        // The interfaces are closed while their simulated boards still exist. Only then is the
        // simulator reset.
        grabixuCloseAll();
        simulator::reset();
    }

    // Closes all interfaces and continues like a new program, on a computer with these boards.
    void startWith(const std::vector<simulator::BoardDescription>& boards)
    {
        grabixuCloseAll();
        simulator::reset();
        simulator::setBoards(boards);
        // restart() passes `present` itself, so `boards` can be the same vector. The steps above
        // must not change `present`, or restart() would lose its boards.
        present = boards;
    }
    // Takes models instead of descriptions. The boards get the order of the list, and a code can
    // occur twice to simulate two equal boards.
    void startWith(std::initializer_list<u32> typeCodes)
    {
        std::vector<simulator::BoardDescription> boards;
        for (const u32 code : typeCodes) boards.push_back(simulator::describeModel(code));
        startWith(boards);
    }
    // Keeps the boards and the files on disk, so a test can see which settings outlast a program.
    void restart() { startWith(present); }

    static u32 open(const std::string& name)
    {
        u32 id = 0;
        EXPECT_EQ(imgInterfaceOpen(name.c_str(), &id), 0) << name;
        return id;
    }
    static i32 statusOfOpening(const std::string& name)
    {
        u32 id = 0;
        const i32 status = imgInterfaceOpen(name.c_str(), &id);
        // Closes at once, so that the attempt leaves no open interface that would influence later
        // calls. After a failure, `id` is still 0 unless the call has stored something.
        imgClose(id, 1);
        return status;
    }
    // The call gets only the address of `value`, so T must have the type and size of the
    // attribute. The default suits attributes of 32 bits.
    template <class T = u32>
    static T get(u32 id, u32 attribute)
    {
        T value{};
        EXPECT_EQ(imgGetAttribute(id, attribute, &value), 0) << std::hex << attribute;
        return value;
    }
    // The array starts with zeros, and the text ends at the first zero. The returned string is
    // built before the temporary array is destroyed.
    static std::string getText(u32 id, u32 attribute) { return get<std::array<char, 512>>(id, attribute).data(); }
    static u32 stateOf(u32 id)
    {
        u32 state = 0;
        EXPECT_EQ(grabixuGetExecutionState(id, &state), 0);
        return state;
    }

    std::string read(const std::string& name) const
    {
        // A missing file gives an empty text, not an error.
        std::ifstream file(folder / name);
        return {std::istreambuf_iterator<char>(file), {}};
    }
    void write(const std::string& name, const std::string& text) const
    {
        std::filesystem::create_directories(folder);
        // The temporary stream is closed at the end of this statement, so the new text, which
        // replaces the old file, is complete for whatever reads it next.
        std::ofstream(folder / name) << text;
    }
    void edit(const std::string& name, const std::string& part, const std::string& replacement) const
    {
        write(name, replaced(read(name), part, replacement));
    }
    // The map is sorted by file name, so two snapshots can be compared directly to show that no
    // file has changed. The iterator throws if the folder doesn't exist yet.
    std::map<std::string, std::string> readFolder() const
    {
        std::map<std::string, std::string> files;
        for (const auto& entry : std::filesystem::directory_iterator(folder))
            files[entry.path().filename()] = read(entry.path().filename());
        return files;
    }

    // Returns the status of a call that can write only a few bytes to each file, as on a full disk.
    template <class Call>
    static i32 onFullDisk(Call call)
    {
        rlimit before{};
        getrlimit(RLIMIT_FSIZE, &before);
        // Only the soft limit drops to 10 bytes. The hard limit stays, because a process without
        // privileges couldn't raise it again afterwards.
        const rlimit full{10, before.rlim_max};
        // By default, this signal would end the process at the first write beyond the limit. When
        // it is ignored, the write fails with an error that the library can report. For example, a
        // write of 25 bytes stores 10, and the next one fails.
        std::signal(SIGXFSZ, SIG_IGN);
        setrlimit(RLIMIT_FSIZE, &full);
        const i32 status = call();
        setrlimit(RLIMIT_FSIZE, &before);
        return status;
    }

    // The same path that scratch.cpp puts into GRABIX_PARAMETERS.
    const std::filesystem::path parameters = scratchFolder() / "parameters";
    const std::filesystem::path folder = scratchFolder() / "parameters.cameras";
    std::vector<simulator::BoardDescription> present;
};

inline bool containsText(const std::string& text, const std::string& part)
{
    return text.find(part) != std::string::npos;
}
