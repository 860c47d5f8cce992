// The library of image objects and image files, opened by the first call that needs it and tried only once.
#pragma once

// The function of that name, or none.
void* lookupOptraSvcFunction(const char* name);

template <class Signature>
Signature* findImageService(const char* name)
{
    return reinterpret_cast<Signature*>(lookupOptraSvcFunction(name));
}
