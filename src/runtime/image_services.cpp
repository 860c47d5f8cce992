#include "runtime/image_services.h"

#include "platform/library.h"

void* lookupOptraSvcFunction(const char* name)
{
    static const NeighborLibrary library("liboptrasvc.so");
    return library.find(name);
}
