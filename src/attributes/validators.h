// Checks of a value before the unit acquires with it. Each knows its limits and the error that it reports, which differ
// from model to model. An error that is stored already ends a check before it begins, except where a comment says so.
#pragma once

#include <algorithm>
#include <vector>

#include "attributes/attribute.h"

struct True {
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

// Not-a-number passes.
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

// The bits of a u32 taken as a signed number.
struct InRangei32 {
    using Owner = AttributeOwner;
    i32 minimum, maximum;
    i32 error;

    InRangei32(i32 minimum, i32 maximum, i32 error) : minimum(minimum), maximum(maximum), error(error) {}
    void check(Owner&, u32 value, Status& status) const
    {
        const i32 number = static_cast<i32>(value);
        if (number < minimum || number > maximum) status.fail(error);
    }
};

// The limits that are ids stand for the values that those attributes have.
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

// Runs after an error too, and its own takes the place of that.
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

// The second runs only when the first has passed.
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
