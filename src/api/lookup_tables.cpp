// Loads an application's own lookup tables into a unit.
#include "device/chips/lookup_tables.h"

#include <algorithm>
#include <span>

#include "api/export_frame.h"
#include "grabix/grabix.h"

namespace {

// Returns the tables that `which` stands for, or none if it is invalid.
std::span<std::vector<u16>> chooseTables(const GrabixAcqUnit& unit, UserLutTable& user, u32 which, Status& status)
{
    const auto one = [&](u32 number) {
        return number < user.tables.size() ? std::span(&user.tables[number], 1) : std::span<std::vector<u16>>();
    };
    switch (which) {
    case GRABIX_LUT_FOR_ALL: return user.tables;
    case GRABIX_LUT_FOR_RED: return one(unit.getAttributeU32(IMG_ATTR_LUT_COMPONENT_NUM_RED, status));
    case GRABIX_LUT_FOR_GREEN: return one(unit.getAttributeU32(IMG_ATTR_LUT_COMPONENT_NUM_GREEN, status));
    case GRABIX_LUT_FOR_BLUE: return one(unit.getAttributeU32(IMG_ATTR_LUT_COMPONENT_NUM_BLUE, status));
    case GRABIX_LUT_FOR_TAP_0:
        // If the image had colors before, there are still three tables. A gray image uses only one of them.
        if (unit.getAttributeU32(IMG_ATTR_NUM_LUT_COMPONENTS, status) == 1) return user.tables;
        return one(0);
    case GRABIX_LUT_FOR_TAP_1: return one(1);
    case GRABIX_LUT_FOR_TAP_2: return one(2);
    case GRABIX_LUT_FOR_TAP_3: return one(3);
    default: return {};
    }
}

template <class Entry>
i32 setUserLUT(u32 session, u32 which, const Entry* entries)
{
    if (!entries) return GRABIX_ERROR_NULL_POINTER;
    return withUnit(session, [&](GrabixAcqUnit& unit, Status& status) {
        auto* const lookupTables = dynamic_cast<LookupTables*>(&unit);
        if (!lookupTables) return status.fail(GRABIX_ERROR_NOT_SUPPORTED);
        UserLutTable* const user = lookupTables->getUserLUT(status);
        if (!user) return;
        const auto tables = chooseTables(unit, *user, which, status);
        if (tables.empty()) return status.fail(GRABIX_ERROR_BAD_LUT_TYPE);
        if (unit.isAcquiring()) return status.fail(GRABIX_ERROR_ACQUISITION_IN_PROGRESS);
        for (std::vector<u16>& table : tables) std::copy_n(entries, table.size(), table.begin());
        unit.setAttributeU32(IMG_ATTR_LUT, userTable, status);
    });
}

} // namespace

EXPORT int32_t imgSessionSetUserLUT8bit(uint32_t session, uint32_t which, const uint8_t* table)
{
    return setUserLUT(session, which, table);
}

EXPORT int32_t imgSessionSetUserLUT16bit(uint32_t session, uint32_t which, const uint16_t* table)
{
    return setUserLUT(session, which, table);
}
