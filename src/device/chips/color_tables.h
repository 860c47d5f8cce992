// The three color tables of `Gorup`. They contain either the lookup tables for blue, green and red, or a conversion of
// these colors to lightness, saturation and hue.
#pragma once

#include "protocol/front_end_records.h"

// Fills the tables with the lookup tables in `lutImage`, which has 256 entries each for blue, green and red. If it is
// nullptr, fills them with the conversion.
void buildColorTables(ColorTables& tables, const u8* lutImage);
