// The three tables of `Gorup`. They hold either the lookup tables of blue, green and red, or what it takes to turn
// these into lightness, saturation and hue.
#pragma once

#include "protocol/front_end_records.h"

// From the image of three chips of eight bits; without one, for the conversion.
void buildColourTables(ColorTables& tables, const u8* lutImage);
