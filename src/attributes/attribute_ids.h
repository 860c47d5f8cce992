// Which attributes there are: those of an open board and its unit, and those that a model offers.
#pragma once

#include <set>
#include <vector>

#include "attributes/registry.h"

// As applications get it.
struct AttributeKey {
    AttributeValueType type;
    u32 id;
};
static_assert(sizeof(AttributeKey) == 8);

// By ascending id. Applications are told that truth values are u32.
std::vector<AttributeKey> listIdsAndTypes(const AttributeOwner& owner, bool reportBool32AsU32);

// The board's keys, then the unit's, as many as there is room for. Returns how many there are; `keys` may be null.
u32 getKeys(const AttributeOwner& board, const AttributeOwner& unit, AttributeKey* keys, u32 capacity);

// The ids in the table that at least one of the models has, in the categories of the mask.
using AttributeIds = std::set<u32>;
inline constexpr u32 allCategories = 15;
AttributeIds collectAttributeIds(std::span<const AttributeRegistryRecord> registry, Models models, u32 categories);
AttributeIds collectAvailableAttributeIds(Models models, u32 categories); // in both tables

// What the graphical environment offers for a smart camera, and for frame grabbers.
AttributeIds collectSorvikFilteredIds();
AttributeIds collectFrameGrabberFilteredIds();
