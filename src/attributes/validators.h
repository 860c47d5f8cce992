// Validators, which check a value before the unit acquires with it. If the status already holds an error, this error
// stays, except in EqualToListElement.
#pragma once

#include <algorithm>
#include <vector>

#include "attributes/attribute.h"

struct AnyValue {
    using Owner = AttributeOwner;
    template <class T>
    void check(Owner&, const T&, Status&) const
    {
    }
};

template <class T>
struct EqualTo {
    using Owner = AttributeOwner;
    T expected;
    i32 error;

    EqualTo(T expected, i32 error) : expected(expected), error(error) {}
    void check(Owner&, const T& value, Status& status) const
    {
        if (!(value == expected)) status.fail(error);
    }
};

// Compatibility: accepts NaN, because every comparison with NaN is false. So do all other validators with a minimum or
// a maximum.
template <class T>
struct InRange {
    using Owner = AttributeOwner;
    T minimum, maximum;
    i32 error;

    InRange(T minimum, T maximum, i32 error) : minimum(minimum), maximum(maximum), error(error) {}
    void check(Owner&, T value, Status& status) const
    {
        if (minimum > value || value > maximum) status.fail(error);
    }
};

// For attributes that store a signed number in a u32, such as the horizontal delay.
struct InSignedRange {
    using Owner = AttributeOwner;
    i32 minimum, maximum;
    i32 error;

    InSignedRange(i32 minimum, i32 maximum, i32 error) : minimum(minimum), maximum(maximum), error(error) {}
    void check(Owner&, u32 value, Status& status) const
    {
        const i32 number = static_cast<i32>(value);
        if (number < minimum || number > maximum) status.fail(error);
    }
};

// The names of the next three validators say where the minimum and the maximum come from, in this order: from another
// attribute (Attr), or from a constant (Const).
struct InRangeAttrConst {
    using Owner = AttributeOwner;
    u32 minimumId, maximum;
    i32 error;

    InRangeAttrConst(u32 minimumId, u32 maximum, i32 error) : minimumId(minimumId), maximum(maximum), error(error) {}
    void check(Owner& owner, u32 value, Status& status) const
    {
        if (status.failed()) return;
        const u32 minimum = getAttributeValue<u32>(owner, minimumId, status);
        if (value < minimum || value > maximum) status.replace(error);
    }
};

template <class T>
struct InRangeConstAttr {
    using Owner = AttributeOwner;
    T minimum;
    u32 maximumId;
    i32 error;

    InRangeConstAttr(T minimum, u32 maximumId, i32 error) : minimum(minimum), maximumId(maximumId), error(error) {}
    void check(Owner& owner, T value, Status& status) const
    {
        if (status.failed()) return;
        const T maximum = getAttributeValue<T>(owner, maximumId, status);
        if (minimum > value || value > maximum) status.replace(error);
    }
};

struct InRangeAttrAttr {
    using Owner = AttributeOwner;
    u32 minimumId, maximumId;
    i32 error;

    InRangeAttrAttr(u32 minimumId, u32 maximumId, i32 error) : minimumId(minimumId), maximumId(maximumId), error(error)
    {
    }
    void check(Owner& owner, double value, Status& status) const
    {
        if (status.failed()) return;
        const double minimum = getAttributeValue<double>(owner, minimumId, status);
        const double maximum = getAttributeValue<double>(owner, maximumId, status);
        if (minimum > value || value > maximum) status.replace(error);
    }
};

// Compatibility: if the value isn't in the list, this replaces an error that the status already holds.
struct EqualToListElement {
    using Owner = AttributeOwner;
    std::vector<u32> values;
    i32 error;

    EqualToListElement(std::vector<u32> values, i32 error) : values(std::move(values)), error(error) {}
    void check(Owner&, u32 value, Status& status) const
    {
        if (std::find(values.begin(), values.end(), value) == values.end()) status.replace(error);
    }
};

// Runs the second validator only if the first one has succeeded.
template <class First, class Second>
struct MultiValidator {
    using Owner = typename First::Owner;
    First first;
    Second second;

    MultiValidator(First first, Second second) : first(std::move(first)), second(std::move(second)) {}
    template <class T>
    void check(Owner& owner, const T& value, Status& status) const
    {
        if (status.failed()) return;
        first.check(owner, value, status);
        if (status.ok()) second.check(owner, value, status);
    }
};

template <class T>
struct MinimumBound {
    using Owner = AttributeOwner;
    T bound;
    i32 error;

    MinimumBound(T bound, i32 error) : bound(bound), error(error) {}
    void check(Owner&, T value, Status& status) const
    {
        if (value < bound) status.fail(error);
    }
};

template <class T>
struct MaximumBound {
    using Owner = AttributeOwner;
    T bound;
    i32 error;

    MaximumBound(T bound, i32 error) : bound(bound), error(error) {}
    void check(Owner&, T value, Status& status) const
    {
        if (value > bound) status.fail(error);
    }
};
