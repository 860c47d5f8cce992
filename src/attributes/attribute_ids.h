// Lists the attributes of an open board and its unit, or those of a model.
#pragma once

#include <set>
#include <vector>

#include "attributes/registry.h"

// Has the same layout as GrabixAttributeKey in tools.h.
struct AttributeKey {
    AttributeValueType type;
    u32 id;
};
static_assert(sizeof(AttributeKey) == 8);

// Returns the attributes in the order of their ids. If `reportBool32AsU32` is true, flags get the type U32, as in the
// list that applications get from grabixuGetAttributeKeys().
std::vector<AttributeKey> listIdsAndTypes(const AttributeOwner& owner, bool reportBool32AsU32);

// Writes up to `capacity` keys to `keys`, first those of the board and then those of the unit. Returns the number of
// all keys. `keys` may be nullptr.
u32 getKeys(const AttributeOwner& board, const AttributeOwner& unit, AttributeKey* keys, u32 capacity);

// Both functions return the ids of the attributes that at least one of the models has, and whose category is in the
// mask `categories`. The first function searches one table, and the second one searches both.
using AttributeIds = std::set<u32>;
inline constexpr u32 allCategories = 15;
AttributeIds collectAttributeIds(std::span<const AttributeRegistryRecord> registry, Models models, u32 categories);
AttributeIds collectAvailableAttributeIds(Models models, u32 categories);

// The ids that the graphical environment offers for a smart camera and for frame grabbers. See
// grabixuGetFilteredIDs_Tsl().
AttributeIds collectSorvikFilteredIds();
AttributeIds collectFrameGrabberFilteredIds();
