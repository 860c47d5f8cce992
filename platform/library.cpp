#include "platform/library.h"

#include <dlfcn.h>
#include <limits.h>
#include <link.h>
#include <unistd.h>

#include <cstring>
#include <filesystem>

namespace {

// The current folder when this library was loaded. If the path of this library is relative, it begins at this folder.
const struct FolderAtLoad {
    char path[PATH_MAX];
    FolderAtLoad()
    {
        if (!getcwd(path, sizeof path)) std::strcpy(path, ".");
    }
} folderAtLoad;

} // namespace

NeighborLibrary::NeighborLibrary(const char* fileName)
{
    static const char here = 0;
    Dl_info self;
    if (!dladdr(&here, &self) || !self.dli_fname) return;
    // Also try ".". If the program is still in that folder, this works even without the right to open it by its path.
    for (const char* start : {folderAtLoad.path, "."}) {
        const std::filesystem::path path = std::filesystem::path(start) / self.dli_fname;
        if (!library_) library_ = dlopen((path.parent_path() / fileName).c_str(), RTLD_NOW | RTLD_LOCAL);
    }
}

void* NeighborLibrary::find(const char* symbol) const
{
    return library_ ? dlsym(library_, symbol) : nullptr;
}

void* findLoadedLibrary(const char* soname)
{
    void* const library = dlopen(soname, RTLD_LAZY | RTLD_NOLOAD);
    if (library) dlclose(library);
    return library;
}

void* findProgramExporting(const char* symbol)
{
    void* const program = findLoadedLibrary(nullptr);
    void* const address = dlsym(program, symbol);
    Dl_info place;
    void *owner = nullptr, *programMap = nullptr;
    if (!address || !dladdr1(address, &place, &owner, RTLD_DL_LINKMAP)) return nullptr;
    return dlinfo(program, RTLD_DI_LINKMAP, &programMap) == 0 && owner == programMap ? program : nullptr;
}
