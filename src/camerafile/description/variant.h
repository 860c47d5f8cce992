// A variant that can be copied while memory runs out. When the copy of a string fails, the variant of GCC 12 destroys a
// value that it never had, if all its other types are plain.
#pragma once

#include <variant>

namespace camerafile {

template <class... Types>
class Variant : public std::variant<Types...> {
    using Base = std::variant<Types...>;

public:
    using Base::Base;
    Variant() = default;
    Variant(const Variant& other)
        : Base(std::visit([]<class T>(const T& value) { return Base(std::in_place_type<T>, value); }, other))
    {
    }
    Variant(Variant&&) = default;
    Variant& operator=(const Variant&) = default;
    Variant& operator=(Variant&&) = default;
};

} // namespace camerafile
