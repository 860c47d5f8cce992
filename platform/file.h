// Whole files as one text.
#pragma once

#include <optional>
#include <string>
#include <string_view>

// None when it can't be read to its end; errno then says why.
std::optional<std::string> readFile(const std::string& path);

enum class FileResult { done, cannotOpen, cannotWrite };

// The file gets the whole text or stays as it was, also after a crash, and nothing else is left behind. As with plain
// writing, a symbolic link is followed, the permissions stay, a file that may not be written is refused, and a device
// or a pipe is written to.
FileResult replaceFile(const std::string& path, std::string_view text);

// An open file or folder, closed at the end.
class FileDescriptor {
public:
    explicit FileDescriptor(int number) : number_(number) {}
    ~FileDescriptor();
    FileDescriptor(const FileDescriptor&) = delete;

    explicit operator bool() const { return number_ >= 0; }
    int number() const { return number_; }

private:
    const int number_;
};

// Keeps out others that lock the same file or folder, in any process. A file that is missing is made.
class FileLock {
public:
    explicit FileLock(const std::string& path); // waits for its turn
    explicit operator bool() const { return held_; }

private:
    const FileDescriptor file_;
    bool held_ = false;
};
