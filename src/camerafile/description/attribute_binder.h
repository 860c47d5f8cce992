// One value of a configuration file, bound to the attribute that it is meant for. Every value that a file gives to a
// board or unit, or takes from it, passes through a binder.
#pragma once

#include <variant>

#include "attributes/value_types.h"
#include "camerafile/description/variant.h"
#include "runtime/status.h"

class GrabixAcqUnit;

namespace camerafile {

// In the order of AttributeValueType.
using AttributeValue = Variant<u32, double, LinesVector, Rect, std::string, WaveformVector, u64, Bool32>;

AttributeValue zeroValue(AttributeValueType type);

// What is done to a file's value on its way to the attribute, and undone on the way back.
namespace AttributeAdaptors {
struct SimpleAdaptor {};
struct Add { // for u32
    u32 addend;
};
struct Multiply { // for double
    double factor;
};
struct WhiteBlackLevel_RelupE_mV { // multiplies too, but only the later revisions of a board are given the value
    double factor;
};
using Adaptor = std::variant<SimpleAdaptor, Add, Multiply, WhiteBlackLevel_RelupE_mV>;
} // namespace AttributeAdaptors

class AttributeBinder {
public:
    static constexpr u32 unbound = 0; // as an id: the value stays in its file
    enum class Direction { apply, read };

    AttributeBinder(u32 id, AttributeValue value, AttributeAdaptors::Adaptor adaptor = {});

    u32 getAttributeId() const { return id_; }
    const AttributeValue& getValue() const { return value_; }
    void setValue(AttributeValue value); // the binder takes the value's type

    // To or from the board's attribute, else the unit's, whatever the status holds. An attribute that can't be set is
    // passed over; one that is missing or has another type is GRABIX_ERROR_INVALID_ATTRIBUTE. The caller holds the
    // board.
    void transfer(GrabixAcqUnit& unit, Direction direction, Status& status);
    void apply(GrabixAcqUnit& unit, Status& status) const;

    // As in files of sections and keys, in any locale. A string is parsed without its quotes and formatted with them.
    // Rectangles and vectors have no text.
    void parseValue(const std::string& text);
    std::string formatValue() const;

private:
    void read(GrabixAcqUnit& unit, Status& status);

    u32 id_;
    AttributeValue value_;
    AttributeAdaptors::Adaptor adaptor_;
};

} // namespace camerafile
