// A value from an interface file or a camera file, and the id of the attribute that it belongs to. The binder can copy
// the value to this attribute, and back.
#pragma once

#include <variant>

#include "attributes/value_types.h"
#include "camerafile/description/variant.h"
#include "runtime/status.h"

class GrabixAcqUnit;

namespace camerafile {

// A value of any type that an attribute can have.
using AttributeValue = Variant<u32, double, LinesVector, Rect, std::string, WaveformVector, u64, Bool32>;

AttributeValue zeroValue(AttributeValueType type);

// How a value in a file is converted to the value of the attribute. The conversion is reversed when the attribute is
// read.
namespace AttributeAdaptors {
struct NoConversion {};
struct Add { // for u32
    u32 addend;
};
struct Multiply { // for double
    double factor;
};
struct WhiteBlackLevel_RelupE_mV { // like Multiply, but only a RelupE gets the value (see relup_front_end.h)
    double factor;
};
using Adaptor = std::variant<NoConversion, Add, Multiply, WhiteBlackLevel_RelupE_mV>;
} // namespace AttributeAdaptors

class AttributeBinder {
public:
    static constexpr u32 unbound = 0; // the id of a value that belongs to no attribute, and exists only in the file
    enum class Direction { apply, read };

    AttributeBinder(u32 id, AttributeValue value, AttributeAdaptors::Adaptor adaptor = {});

    u32 getAttributeId() const { return id_; }
    const AttributeValue& getValue() const { return value_; }
    void setValue(AttributeValue value); // also changes the type of the binder

    // Both functions copy the value to the attribute of the board, or to the attribute of the unit if the board doesn't
    // have it. With Direction::read, transfer() copies the value from the attribute instead. They also work if `status`
    // already holds an error. If the attribute can't be set, nothing happens. If it is missing or has another type,
    // they fail with GRABIX_ERROR_INVALID_ATTRIBUTE. The caller must hold the board.
    void transfer(GrabixAcqUnit& unit, Direction direction, Status& status);
    void apply(GrabixAcqUnit& unit, Status& status) const;

    // Convert the value from and to its text in a configuration file, in the same way for all locales. parseValue()
    // expects a string without quotes, but formatValue() adds them. Rectangles and vectors have no text: parseValue()
    // leaves them unchanged, and formatValue() returns an empty string.
    void parseValue(const std::string& text);
    std::string formatValue() const;

private:
    void read(GrabixAcqUnit& unit, Status& status);

    u32 id_;
    AttributeValue value_;
    AttributeAdaptors::Adaptor adaptor_;
};

} // namespace camerafile
