#include "platform/library.h"

#include <dlfcn.h>
#include <link.h>

#include <string>

NeighbourLibrary::NeighbourLibrary(const char* fileName)
{
    static const char here = 0;
    Dl_info self;
    if (!dladdr(&here, &self) || !self.dli_fname) return;
    const std::string path = self.dli_fname;
    const auto slash = path.rfind('/');
    const std::string folder = slash == std::string::npos ? "./" : path.substr(0, slash + 1);
    library_ = dlopen((folder + fileName).c_str(), RTLD_NOW | RTLD_LOCAL);
}

void* NeighbourLibrary::find(const char* symbol) const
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
