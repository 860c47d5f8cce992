// What attributes know of the board or unit that owns them: its other attributes and, for a unit, its state.
#pragma once

#include <memory>
#include <span>
#include <utility>
#include <vector>

#include "attributes/execution_state.h"
#include "attributes/value_types.h"
#include "runtime/status.h"

class Attribute;
struct AttributeRegistryRecord;

using AttributeMap = std::vector<std::pair<u32, std::unique_ptr<Attribute>>>; // in the order of their ids

class AttributeOwner {
public:
    AttributeOwner(const AttributeOwner&) = delete;
    AttributeOwner& operator=(const AttributeOwner&) = delete;

    const AttributeMap& attributes() const { return attributes_; }
    Attribute* getAttribute(u32 id) const; // none when the model lacks it

    // Typed access by id. An id that the owner lacks, or whose attribute has another type, is
    // GRABIX_ERROR_INVALID_ATTRIBUTE and reads as zero.
    u32 getAttributeU32(u32 id, Status& status) const;
    double getAttributeDouble(u32 id, Status& status) const;
    Bool32 getAttributeBool32(u32 id, Status& status) const;
    Rect getAttributeRect(u32 id, Status& status) const;
    std::string getAttributeString(u32 id, Status& status) const;
    u64 getAttributeU64(u32 id, Status& status) const;
    LinesVector getAttributeMaxLinesVector(u32 id, Status& status) const;
    WaveformVector getAttributePGWaveformVector(u32 id, Status& status) const;

    // For what may be missing: zero without an error when the owner lacks it or refuses the read.
    template <class T>
    T tryAttribute(u32 id) const;

    void setAttributeU32(u32 id, u32 value, Status& status);
    void setAttributeDouble(u32 id, double value, Status& status);
    void setAttributeBool32(u32 id, Bool32 value, Status& status);
    void setAttributeRect(u32 id, const Rect& value, Status& status);
    void setAttributeString(u32 id, const std::string& value, Status& status);
    void setAttributeU64(u32 id, u64 value, Status& status);

protected:
    AttributeOwner() = default;
    ~AttributeOwner();

    // Clones the registry's column of the owner's model. On an error the owner has no attributes.
    void buildAttributes(std::span<const AttributeRegistryRecord> registry, u32 column, Status& status);
    void destroyAttributes();

    // Checks every stored value before the configuration takes force; the first that is unfit ends it.
    void prepareAllForAcquisition(Status& status);

private:
    AttributeMap attributes_;
};

class ExecutingOwner : public AttributeOwner {
public:
    virtual ExecutionState executionState() const = 0;

    // Walks there one step at a time, and returns the state at the beginning.
    virtual ExecutionState changeExecutionState(ExecutionState target, Status& status) = 0;

protected:
    ~ExecutingOwner() = default;
};
