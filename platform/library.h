// Finds other libraries and their functions.
#pragma once

// Loads a library from the folder of this library, so that no search path decides which code runs. The library is never
// unloaded.
class NeighborLibrary {
public:
    explicit NeighborLibrary(const char* fileName);

    // Returns the address of a symbol, or nullptr if the library or the symbol is missing.
    void* find(const char* symbol) const;

private:
    void* library_ = nullptr;
};

// Both return a handle like that of dlopen(), or nullptr. They don't load anything, and don't prevent the library from
// being unloaded.
void* findLoadedLibrary(const char* soname);
void* findProgramExporting(const char* symbol); // the program itself, if it exports the symbol
