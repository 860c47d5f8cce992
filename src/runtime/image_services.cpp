#include "runtime/image_services.h"

#include "platform/library.h"

void* lookupOptraSvcFunction(const char* name)
{
    return findInNeighbour("liboptrasvc.so", name);
}
