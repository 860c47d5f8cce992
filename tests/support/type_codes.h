// The type codes of the models, which the kernel driver reports in BoardInfo::typeCode.
#pragma once

#include "platform/types.h"

inline constexpr u32 tavik = 0x6011, relup = 0x6012, somav = 0x6014, pudex = 0x6015, gorup = 0x6016, hesk = 0x6017,
                     jalvo = 0x6018, kimro = 0x6019, lobet = 0x6020, mivra = 0x6021, nusto = 0x6022, opril = 0x6023,
                     pexul = 0x6024, qorba = 0x6025, rusel = 0x6026, sorvik = 0x6142;
