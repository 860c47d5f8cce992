#include "platform/library.h"

#include <dlfcn.h>

#include <string>

void* findInNeighbour(const char* fileName, const char* symbol)
{
    Dl_info self;
    if (!dladdr(reinterpret_cast<void*>(&findInNeighbour), &self) || !self.dli_fname) return nullptr;
    const std::string here = self.dli_fname;
    const auto slash = here.rfind('/');
    const std::string path = (slash == std::string::npos ? "./" : here.substr(0, slash + 1)) + fileName;
    void* library = dlopen(path.c_str(), RTLD_NOW | RTLD_LOCAL);
    return library ? dlsym(library, symbol) : nullptr;
}
