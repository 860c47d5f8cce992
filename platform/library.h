// Loads a library that stands in the same folder as this one. No search path decides whose code runs.
#pragma once

// The address of the symbol, or none when the library or the symbol is missing. The library stays loaded.
void* findInNeighbour(const char* fileName, const char* symbol);
