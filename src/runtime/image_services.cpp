#include "runtime/image_services.h"

#include "platform/library.h"

void* lookupOptraSvcFunction(const char* name)
{
    static const NeighbourLibrary library("liboptrasvc.so");
    return library.find(name);
}
