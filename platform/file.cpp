#include "platform/file.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <tuple>

namespace {

bool writeAll(const FileDescriptor& file, std::string_view text)
{
    while (!text.empty()) {
        const ssize_t count = TEMP_FAILURE_RETRY(write(file.number(), text.data(), text.size()));
        if (count <= 0) return false;
        text.remove_prefix(count);
    }
    return true;
}

// The file at the end of a chain of links, whether it exists or not.
std::filesystem::path followLinks(std::filesystem::path path)
{
    constexpr int mostLinks = 40;
    std::error_code noLink;
    for (int i = 0; i < mostLinks; ++i) {
        const std::filesystem::path target = std::filesystem::read_symlink(path, noLink);
        if (noLink) break;
        path = path.parent_path() / target;
    }
    return path;
}

// A new file beside another, to take its place. It goes again unless it has been renamed.
class Draft {
public:
    explicit Draft(const std::filesystem::path& beside) : file(create(beside.parent_path())) {}
    ~Draft()
    {
        if (file) unlink(path.c_str());
    }

    std::string path;
    const FileDescriptor file;

private:
    int create(const std::filesystem::path& folder)
    {
        static std::atomic<unsigned> count{0};
        for (;;) {
            path = folder / (".grabix-" + std::to_string(getpid()) + "-" + std::to_string(++count) + ".tmp");
            const int number = open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
            if (number >= 0 || errno != EEXIST) return number;
        }
    }
};

int openForLock(const std::string& path)
{
    const int number = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0666);
    return number < 0 && errno == EISDIR ? open(path.c_str(), O_RDONLY | O_CLOEXEC) : number;
}

} // namespace

FileDescriptor::~FileDescriptor()
{
    const int reason = errno; // of a failure that the caller has yet to look at
    if (number_ >= 0) close(number_);
    errno = reason;
}

std::optional<std::string> readFile(const std::string& path)
{
    const FileDescriptor file(open(path.c_str(), O_RDONLY | O_CLOEXEC));
    if (!file) return std::nullopt;
    std::string text;
    for (char part[4096];;) {
        const ssize_t count = TEMP_FAILURE_RETRY(read(file.number(), part, sizeof part));
        if (count < 0) return std::nullopt;
        if (count == 0) return text;
        text.append(part, count);
    }
}

FileResult replaceFile(const std::string& path, std::string_view text)
{
    const FileDescriptor old(open(path.c_str(), O_WRONLY | O_CLOEXEC));
    struct stat facts {};
    if (old ? fstat(old.number(), &facts) != 0 : errno != ENOENT || path.empty()) return FileResult::cannotOpen;
    if (old && !S_ISREG(facts.st_mode)) return writeAll(old, text) ? FileResult::done : FileResult::cannotWrite;

    const std::filesystem::path target = followLinks(path);
    const Draft draft(target);
    if (!draft.file) return FileResult::cannotOpen;
    const int file = draft.file.number();
    if (old) {
        // As far as this user may, and as far as the file system knows of owners and permissions.
        std::ignore = fchown(file, facts.st_uid, facts.st_gid);
        fchmod(file, facts.st_mode & ALLPERMS);
    }
    const bool replaced =
        writeAll(draft.file, text) && fsync(file) == 0 && std::rename(draft.path.c_str(), target.c_str()) == 0;
    return replaced ? FileResult::done : FileResult::cannotWrite;
}

FileLock::FileLock(const std::string& path) : file_(openForLock(path))
{
    held_ = file_ && TEMP_FAILURE_RETRY(flock(file_.number(), LOCK_EX)) == 0;
}
