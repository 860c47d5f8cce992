// A std::variant that can be copied safely when memory runs out. If copying a string fails, the std::variant of GCC 12
// destroys a string that was never constructed. This happens if all its other types are trivially copyable.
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
