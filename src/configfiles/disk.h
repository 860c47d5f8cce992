// Where interface files and camera files lie, and how they get from the disk and back to it. The disk may be slow or a
// network drive that is gone, so nobody holds a board meanwhile.
#pragma once

#include <string>
#include <string_view>

#include "platform/file.h"
#include "runtime/status.h"

// Such a name is a path. Files that come from elsewhere may have either separator.
bool hasSeparator(std::string_view name);

// A name in the folder of camera files, found without regard to case. Empty, which no file has, and an error without a
// folder; so too for a pipe or the like, whose reader might wait for ever.
std::string pathInCameraFolder(const std::string& name, Status& status);

// Also true where it can't be told: what may be there isn't treated as missing.
bool mayExist(const std::string& path);
bool mayExistInCameraFolder(const std::string& name);

// CR LF is LF, and there is no byte order mark.
std::string withPlainLineEnds(std::string_view text);

// In that form. Empty, with GRABIX_ERROR_FILE_NOT_FOUND, when it can't be read.
std::string readText(const std::string& path, Status& status);

// For a file that is changed: under the lock it must still hold what the change was made from, or that of another
// program would be lost. Nobody waits for a board while holding it. Where it can't be had, the work goes on.
FileLock lockFolderOf(const std::string& path);
bool stillHolds(const std::string& path, const std::string& text);

// A text that wasn't made from the file that it replaces sets that file aside.
enum class OldFile { replace, setAside };

// Nothing is written after an error. A file that can't be written stays as it was, and the status gets `failure`.
// Returns where the old file was set aside, if it was.
std::string saveText(const std::string& path, const std::string& text, OldFile old, i32 failure, Status& status);
