// Whether the compiler adds no padding to T. Such padding would reach the kernel driver uninitialized, so the records
// declare their padding as members. `Record` checks the types that the arguments of a request point to. Types in memory
// blocks are checked next to their definitions.
#pragma once

#include <type_traits>

template <class T>
inline constexpr bool hasNoHiddenPadding =
    std::has_unique_object_representations_v<std::conditional_t<std::is_void_v<T>, char, T>>;
