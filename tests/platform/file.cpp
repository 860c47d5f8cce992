/*
 * Checks how files are replaced, read, searched and locked, and what stays intact when that fails.
 * A fixture gives each test an empty folder and removes it afterwards. Steps that change the user,
 * the limits or the standard streams run in a child process through EXPECT_EXIT, so the test
 * process keeps its own. The child reports by its exit code, often a FileResult turned into a
 * number. Tests that need access control lists or two users are skipped where the system refuses
 * them.
 */
#include "platform/file.h"

#include <fcntl.h>
#include <grp.h>
#include <sys/file.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <sys/xattr.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <csignal>
#include <optional>
#include <thread>
#include <tuple>

#include <gtest/gtest.h>

#include "tests/support/scratch.h"

namespace fs = std::filesystem;

// Counts attempts to delete a file that doesn't exist. There must be none: if a temporary file of the library no longer
// exists, another process may have created its own file with the same name, and the library would delete that one.
static std::atomic<int> failedDeletions;
// This definition takes the place of the C library's function for dynamically linked callers too.
// It goes through unlinkat(), which does the same with these arguments, because calling unlink()
// would recurse. Any failure counts, whatever its reason.
extern "C" int unlink(const char* path) noexcept
{
    const int result = unlinkat(AT_FDCWD, path, 0);
    failedDeletions += result != 0;
    return result;
}

// An access control list that only lets the owner and a colleague read and write.
constexpr uid_t colleague = 1002;
constexpr const char* accessListName = "system.posix_acl_access";
// The attribute holds a version followed by entries of two words: the tag with the permissions in
// its upper half, then the user's number or `none`. Here 6 is read (4) plus write (2). Five
// entries make 1 + 5 * 2 = 11 words, or 44 bytes. The group and the others have no permission
// bits. The layout fits little-endian machines, where the 16-bit tag comes first.
constexpr auto accessList = [] {
    constexpr unsigned version = 2, full = 6 << 16, none = 0xFFFFFFFF;
    constexpr unsigned owner = 1, user = 2, group = 4, mask = 0x10, others = 0x20;
    return std::array{version, owner | full, none, user | full, colleague, group,
                      none,    mask | full,  none, others,      none};
}();

class Files : public testing::Test {
protected:
    Files() { fs::create_directory(folder); }
    ~Files() override { fs::remove_all(folder); }
    // Counts links and folders too. The tests use it to show that no temporary file was left
    // behind.
    auto countFiles() const { return std::distance(fs::directory_iterator(folder), {}); }

    // Returns false if the list can't be set, for instance because the file system has no such
    // lists. Callers then skip the test.
    bool createWithAccessList() const
    {
        EXPECT_EQ(replaceFile(file, "first"), FileResult::done);
        return setxattr(file.c_str(), accessListName, accessList.data(), sizeof accessList, 0) == 0;
    }

    // Replaces the file as a user who is also a member of this group. The user's own group has the same number as the
    // user.
    void replaceAs(uid_t user, gid_t group) const
    {
        // The order matters: after seteuid() the process may no longer change its groups. It
        // enters the folder first and uses a relative name, so the user needs no access to the
        // folders above. abort() ends the child with a signal, which can't be mistaken for a
        // FileResult.
        const auto asUser = [&] {
            fs::current_path(folder);
            if (setgroups(1, &group) != 0 || setegid(user) != 0 || seteuid(user) != 0) std::abort();
            _exit(int(replaceFile("file", "new")));
        };
        EXPECT_EXIT(asUser(), testing::ExitedWithCode(int(FileResult::done)), "") << user;
    }

    const fs::path folder = scratchFolder() / "files", file = folder / "file";
};

TEST_F(Files, KeepTheirLinksAndPermissionsWhenReplaced)
{
    const fs::path link = folder / "link";
    fs::create_symlink("file", link);
    // The link leads nowhere yet, so this call has to create the file that it names.
    EXPECT_EQ(replaceFile(link, "first"), FileResult::done);
    fs::permissions(file, fs::perms(0600));
    EXPECT_EQ(replaceFile(link, "second"), FileResult::done);
    EXPECT_EQ(readFile(file), "second");
    EXPECT_TRUE(fs::is_symlink(link));
    EXPECT_EQ(fs::status(file).permissions(), fs::perms(0600));
    // The file and the link, and nothing else.
    EXPECT_EQ(countFiles(), 2);

    EXPECT_EQ(replaceFile("/dev/null", "text"), FileResult::done);
    EXPECT_TRUE(fs::is_character_file("/dev/null"));
    EXPECT_EQ(replaceFile(folder, "text"), FileResult::cannotOpen);
    EXPECT_EQ(replaceFile(folder / "none" / "file", "text"), FileResult::cannotOpen);
}

TEST_F(Files, KeepTheirAccessControlListWhenReplaced)
{
    if (!createWithAccessList()) GTEST_SKIP() << "No such lists here.";
    std::string keptAs;
    EXPECT_EQ(replaceFileKeepingOld(file, "second", keptAs), FileResult::done);
    for (const fs::path& path : {file, fs::path(keptAs)}) {
        auto kept = accessList;
        // Clears the copy, so that the comparison below can't succeed with values that getxattr()
        // never wrote.
        kept.fill(0);
        EXPECT_EQ(getxattr(path.c_str(), accessListName, kept.data(), sizeof kept), sizeof kept) << path;
        EXPECT_EQ(kept, accessList) << path;
    }
}

TEST_F(Files, RemainWritableForTheirFormerOwnerAfterAColleagueReplacedThem)
{
    constexpr uid_t owner = 1001;
    if (!createWithAccessList()) GTEST_SKIP() << "No such lists here.";
    if (chown(file.c_str(), owner, owner) != 0) GTEST_SKIP() << "Only an administrator can be two users.";
    // Either user must be able to create files in the folder.
    fs::permissions(folder, fs::perms::all);
    // The colleague gets in through the list's named entry. Then 1001 must still be able to write
    // what 1002 has replaced, and the other way round.
    for (const uid_t each : {colleague, owner, colleague}) replaceAs(each, each);
}

TEST_F(Files, GiveAFormerOwnerOnlyTheRightsInTheAccessControlList)
{
    constexpr uid_t owner = 1001;
    constexpr unsigned user = 2, readOnly = 4 << 16;
    // Two words longer, for one more entry: 3 words are copied, 2 are set by hand, and the
    // remaining 8 follow from index 5, which makes 13.
    std::array<unsigned, accessList.size() + 2> list, kept;
    const auto rest = std::copy_n(accessList.begin(), 3, list.begin()); // the version, and the owner's entry
    list[3] = user | readOnly;
    list[4] = owner;
    std::copy(accessList.begin() + 3, accessList.end(), rest + 2);

    ASSERT_EQ(replaceFile(file, "first"), FileResult::done);
    if (setxattr(file.c_str(), accessListName, list.data(), sizeof list, 0) != 0) GTEST_SKIP() << "No such lists here.";
    if (chown(file.c_str(), owner, owner) != 0) GTEST_SKIP() << "Only an administrator can be two users.";
    fs::permissions(folder, fs::perms::all);
    replaceAs(colleague, colleague);
    kept.fill(0);
    EXPECT_EQ(getxattr(file.c_str(), accessListName, kept.data(), sizeof kept), sizeof kept);
    // As owner, 1001 could write, but the named entry grants reading alone. After the replacement
    // that entry applies, and it must not have been widened to the rights of an owner.
    EXPECT_EQ(kept, list);
}

TEST_F(Files, RemainFreeOfProgramOutputIfStandardStreamsAreClosed)
{
    const auto asDaemon = [&] {
        const std::array streams{STDOUT_FILENO, STDERR_FILENO};
        // The next files to be opened get the lowest free numbers, 1 and 2. If the library kept
        // them, the lines written by the first thread would end up in its files.
        for (const int stream : streams) close(stream);
        std::thread([&] {
            for (;;)
                for (const int stream : streams) std::ignore = write(stream, "a line", 6);
        }).detach();
        // Opens files all the time, so that the free numbers are also contested by a second
        // thread.
        std::thread([&] {
            for (;;) readFile(file);
        }).detach();
        for (int i = 0; i < 200; ++i)
            if (replaceFile(file, "text") != FileResult::done || readFile(file) != "text") _exit(1);
        // Ends the process with both endless threads still running. The function never returns, so
        // their references to its variables stay valid.
        _exit(0);
    };
    EXPECT_EXIT(asDaemon(), testing::ExitedWithCode(0), "");
}

TEST_F(Files, CannotBeReadIfTheyArePipesDevicesOrFolders)
{
    // Opening a pipe without a writer would normally block, and /dev/zero never ends, so the test
    // also fails by hanging.
    ASSERT_EQ(mkfifo(file.c_str(), 0600), 0);
    for (const fs::path& path : {file, fs::path("/dev/zero"), folder}) EXPECT_EQ(readFile(path), std::nullopt) << path;
}

TEST_F(Files, KeepTheirContentIfStandardOutputLeadsToThem)
{
    const auto asRedirected = [&] {
        const FileDescriptor output(open(file.c_str(), O_WRONLY | O_CREAT, 0600));
        if (dup2(output.number(), STDOUT_FILENO) < 0 || write(STDOUT_FILENO, "1", 1) != 1) std::abort();
        const bool written = replaceFile("/dev/stdout", "2") == FileResult::done;
        // The "2" must follow the "1" in the same file, which makes the size 2. Had a new file
        // taken its place, standard output would still lead to the old one, with size 1.
        _exit(written && lseek(STDOUT_FILENO, 0, SEEK_END) == 2 && write(STDOUT_FILENO, "3", 1) == 1 ? 0 : 1);
    };
    EXPECT_EXIT(asRedirected(), testing::ExitedWithCode(0), "");
    EXPECT_EQ(readFile(file), "123");
}

TEST_F(Files, RemainUnchangedOnAFullDiskOrWithoutPermission)
{
    ASSERT_EQ(replaceFile(file, "old"), FileResult::done);
    const auto onFullDisk = [&] {
        const rlimit tenBytes{10, 10};
        // Without this, exceeding the limit would kill the child instead of making the write fail.
        // 100 bytes don't fit into the 10 allowed.
        std::signal(SIGXFSZ, SIG_IGN);
        setrlimit(RLIMIT_FSIZE, &tenBytes);
        _exit(int(replaceFile(file, std::string(100, 'x'))));
    };
    EXPECT_EXIT(onFullDisk(), testing::ExitedWithCode(int(FileResult::cannotWrite)), "");

    // The folder would permit a replacement, so the refusal has to come from the file's own
    // permissions.
    fs::permissions(folder, fs::perms::all);
    fs::permissions(file, fs::perms(0444));
    const auto asOrdinaryUser = [&] {
        constexpr uid_t nobody = 65534;
        fs::current_path(folder);
        if (geteuid() == 0 && seteuid(nobody) != 0) std::abort();
        _exit(int(replaceFile("file", "new")));
    };
    EXPECT_EXIT(asOrdinaryUser(), testing::ExitedWithCode(int(FileResult::cannotOpen)), "");
    EXPECT_EQ(readFile(file), "old");
    EXPECT_EQ(countFiles(), 1);
}

TEST_F(Files, KeepTheirGroupWhenAnotherMemberReplacesThem)
{
    constexpr uid_t owner = 1001, member = 1002;
    constexpr gid_t group = 1003;
    ASSERT_EQ(replaceFile(file, "old"), FileResult::done);
    if (chown(file.c_str(), owner, group) != 0) GTEST_SKIP() << "Only an administrator can be two users.";
    fs::permissions(folder, fs::perms::all);
    fs::permissions(file, fs::perms(0660));
    // The member's own group is 1002, which a new file would normally get. 1003 is just an
    // additional group of this user.
    replaceAs(member, group);
    struct stat facts;
    ASSERT_EQ(stat(file.c_str(), &facts), 0);
    EXPECT_EQ(facts.st_gid, group);
}

TEST_F(Files, KeepOldVersionsUnderTheFirstFreeNumber)
{
    // Earlier tests in the same process may have raised the counter.
    failedDeletions = 0;
    std::string keptAs;
    EXPECT_EQ(replaceFileKeepingOld(file, "first", keptAs), FileResult::done);
    // There was no old version to keep.
    EXPECT_EQ(keptAs, "");
    fs::permissions(file, fs::perms(0600));
    EXPECT_EQ(createFile(folder / "file.old1", "taken"), FileResult::done);
    EXPECT_EQ(createFile(folder / "file.old1", "again"), FileResult::cannotOpen);
    EXPECT_EQ(replaceFileKeepingOld(file, "second", keptAs), FileResult::done);
    EXPECT_EQ(keptAs, folder / "file.old2");
    EXPECT_EQ(fs::status(keptAs).permissions(), fs::perms(0600));
    EXPECT_EQ(readFile(keptAs), "first");
    EXPECT_EQ(readFile(folder / "file.old1"), "taken");
    EXPECT_EQ(readFile(file), "second");
    EXPECT_EQ(listFolder(folder), (std::vector<std::string>{"file", "file.old1", "file.old2"}));
    EXPECT_EQ(failedDeletions, 0);
}

TEST_F(Files, AreFoundInAnyCaseButPreferablyByTheExactName)
{
    createFile(folder / "Cam.qif", "");
    createFile(folder / "cAM.qif", "");
    EXPECT_EQ(findInFolder(folder, "cAM.qif"), folder / "cAM.qif");
    // Both names match when case is ignored. The expected one comes first in byte order.
    EXPECT_EQ(findInFolder(folder, "cam.QIF"), folder / "Cam.qif");
    // Without a match, the result is the path with the requested name.
    EXPECT_EQ(findInFolder(folder, "Other.qif"), folder / "Other.qif");
}

TEST_F(Files, ReleaseTheirLockDespiteForkedProcesses)
{
    std::optional<FileLock> lock(std::in_place, file);
    // The child inherits the descriptor, and a lock by flock() belongs to the open file that both
    // share. Closing the parent's copy wouldn't release it, so the lock has to be given up
    // explicitly.
    const pid_t child = fork();
    if (child == 0) {
        pause();
        _exit(0);
    }
    // Opened separately, so its lock competes with the first one. LOCK_NB makes the attempt fail
    // instead of waiting.
    const FileDescriptor other(open(file.c_str(), O_RDWR | O_CLOEXEC));
    EXPECT_NE(flock(other.number(), LOCK_EX | LOCK_NB), 0);
    lock.reset();
    EXPECT_EQ(flock(other.number(), LOCK_EX | LOCK_NB), 0);
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
}

TEST_F(Files, LimitTheWaitForTheLockOfAStoppedProcess)
{
    const pid_t child = fork();
    if (child == 0) {
        const FileLock lock(file);
        raise(SIGSTOP);
        _exit(0);
    }
    int status = 0;
    // WUNTRACED lets the wait return when the child stops. By then the child holds the lock.
    waitpid(child, &status, WUNTRACED);
    ASSERT_TRUE(WIFSTOPPED(status));
    EXPECT_FALSE(FileLock(file));
    kill(child, SIGCONT);
    // The child goes on and exits, and the system releases its lock. This attempt waits for that
    // if need be.
    EXPECT_TRUE(FileLock(file));
    waitpid(child, nullptr, 0);
}
