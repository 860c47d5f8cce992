// Other libraries of the process.
#pragma once

// A library that stands in the same folder as this one: no search path decides whose code runs. It stays loaded.
class NeighbourLibrary {
public:
    explicit NeighbourLibrary(const char* fileName);

    // The address of the symbol, or none when the library or the symbol is missing.
    void* find(const char* symbol) const;

private:
    void* library_ = nullptr;
};

// Handles as dlopen gives them, or none. Nothing is loaded, and nothing kept from being unloaded.
void* findLoadedLibrary(const char* soname);
void* findProgramExporting(const char* symbol); // the program itself, not one of its libraries
