// Reads and writes whole files, searches folders, and locks files and folders.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Returns the content of a file. Returns nothing if the file can't be read to its end, or isn't a regular file, because
// reading a pipe might block forever. errno has the reason.
std::optional<std::string> readFile(const std::string& path);

enum class FileResult { done, cannotOpen, cannotWrite };

// Replaces the content of a file, or creates the file. The file gets the whole text or stays as it was, even after a
// crash of the computer. After an error, no temporary file is left.
//
// Like ordinary writing, this follows symbolic links, keeps the permissions, and fails if the file is write-protected.
// If the path is a device, a pipe or /dev/stdout, the text is written to it.
FileResult replaceFile(const std::string& path, std::string_view text);

// Like replaceFile(). But if the folder doesn't allow new files, or the file is a mount point, overwrites the existing
// file.
FileResult replaceOrOverwriteFile(const std::string& path, std::string_view text);

// Like replaceFile(), but first copies the old content to NAME.old1, or to NAME.old2 and so on if this name exists. If
// the copy fails, the file isn't replaced. `keptAs` receives the path of the copy. It doesn't change if there was no
// old content.
FileResult replaceFileKeepingOld(const std::string& path, std::string_view text, std::string& keptAs);

// Creates a file. It gets its name only when it is complete, so that other programs never read a part of the text. If
// the name already exists, returns cannotOpen, and errno is EEXIST.
FileResult createFile(const std::string& path, std::string_view text);

// Returns the sorted names in a folder, or an empty list if the folder can't be read. But if there isn't enough memory
// or no free file descriptor, throws std::bad_alloc.
std::vector<std::string> listFolder(const std::string& folder);

// Returns the path of a file in a folder. If no name matches exactly, ignores the case, and returns the first match. If
// there is none either, the path leads to a file that doesn't exist.
std::string findInFolder(const std::string& folder, const std::string& name);

// Owns the descriptor of an open file or folder, and closes it at the end.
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

// Locks a file or folder, so that other threads and processes can't lock it. Creates the file if it doesn't exist.
class FileLock {
public:
    explicit FileLock(const std::string& path); // waits for about 30 seconds at most
    ~FileLock();
    explicit operator bool() const { return held_; }

private:
    const FileDescriptor file_;
    bool held_ = false;
};
