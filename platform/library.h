// A library that stands in the same folder as this one: no search path decides whose code runs. It stays loaded.
#pragma once

class NeighbourLibrary {
public:
    explicit NeighbourLibrary(const char* fileName);

    // The address of the symbol, or none when the library or the symbol is missing.
    void* find(const char* symbol) const;

private:
    void* library_ = nullptr;
};
