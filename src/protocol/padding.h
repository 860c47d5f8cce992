// Padding without a name would reach the driver uninitialized. A request checks all that its arguments point to; the
// records that lie in memory blocks are checked beside their definitions.
#pragma once

#include <type_traits>

template <class T>
inline constexpr bool namesAllItsBytes =
    std::has_unique_object_representations_v<std::conditional_t<std::is_void_v<T>, char, T>>;
