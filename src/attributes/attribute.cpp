#include "attributes/attribute.h"

#include <cstring>
#include <type_traits>

template <class T>
void TypedAttribute<T>::setValueFromBuffer(const void* buffer, Status& status)
{
    if (status.failed()) return;
    if (!buffer) return status.fail(GRABIX_ERROR_NULL_POINTER);
    if constexpr (std::is_same_v<T, std::string>) {
        setValue(static_cast<const char*>(buffer), status);
    } else {
        T value; // a copy, because the caller's buffer may not be aligned
        std::memcpy(static_cast<void*>(&value), buffer, sizeof value);
        // Applications needn't set `right` and `bottom`, so compute them.
        if constexpr (std::is_same_v<T, Rect>) value = Rect(value.left, value.width, value.top, value.height);
        setValue(value, status);
    }
}

template <class T>
void TypedAttribute<T>::getValueToBuffer(void* buffer, Status& status)
{
    if (status.failed()) return;
    if (!buffer) return status.fail(GRABIX_ERROR_NULL_POINTER);
    T value = getValue(status);
    if constexpr (std::is_same_v<T, std::string>) {
        std::memcpy(buffer, value.c_str(), value.size() + 1);
    } else {
        if constexpr (std::is_same_v<T, Rect>) value = Rect(value.left, value.width, value.top, value.height);
        std::memcpy(buffer, &value, sizeof value);
    }
}

template <class T>
u32 TypedAttribute<T>::getValueSize()
{
    if constexpr (std::is_same_v<T, std::string>) {
        Status own;
        return static_cast<u32>(getValue(own).size());
    } else {
        return sizeof(T);
    }
}

template <class T>
std::string TypedAttribute<T>::writeValue()
{
    Status own;
    return toText(getValue(own));
}

template <class T>
bool TypedAttribute<T>::readValue(std::string_view& text)
{
    Status own;
    T value = T();
    // If the text has fewer elements than the vector, the other elements keep their values.
    if constexpr (std::is_same_v<T, LinesVector> || std::is_same_v<T, WaveformVector>) value = getValue(own);
    if (!takeValue(text, value)) return false;
    own = Status();
    setValue(value, own);
    return true;
}

template class TypedAttribute<u32>;
template class TypedAttribute<double>;
template class TypedAttribute<LinesVector>;
template class TypedAttribute<Rect>;
template class TypedAttribute<std::string>;
template class TypedAttribute<WaveformVector>;
template class TypedAttribute<u64>;
template class TypedAttribute<Bool32>;
