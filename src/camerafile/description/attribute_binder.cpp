#include "camerafile/description/attribute_binder.h"

#include <charconv>
#include <cstdlib>

#include "attributes/attribute.h"
#include "device/unit/acq_unit.h"
#include "platform/text.h"

namespace camerafile {

using namespace AttributeAdaptors;

namespace {

template <class Access>
Status accessBoardOrUnit(GrabixAcqUnit& unit, Access access)
{
    Status onBoard, onUnit;
    access(unit.board(), onBoard);
    if (onBoard.code() != GRABIX_ERROR_INVALID_ATTRIBUTE) return onBoard;
    access(unit, onUnit);
    return onUnit;
}

void adapt(AttributeValue& value, const Adaptor& adaptor, AttributeBinder::Direction direction)
{
    const bool forward = direction == AttributeBinder::Direction::apply;
    const auto scale = [&](double factor) {
        if (double* number = std::get_if<double>(&value)) *number = forward ? *number * factor : *number / factor;
    };
    if (const auto* multiply = std::get_if<Multiply>(&adaptor)) scale(multiply->factor);
    if (const auto* level = std::get_if<WhiteBlackLevel_RelupE_mV>(&adaptor)) scale(level->factor);
    if (const auto* add = std::get_if<Add>(&adaptor))
        if (u32* number = std::get_if<u32>(&value)) *number += forward ? add->addend : -add->addend;
}

bool isRelupEBoard(const BoardInfo& board)
{
    constexpr u32 relupEBusType = 0, firstRevision = 6;
    return board.busType == relupEBusType && board.revision >= firstRevision;
}

// A negative number wraps around. A number that needs more than 32 bits becomes 0xFFFFFFFF.
u32 parseU32(const std::string& text)
{
    constexpr i64 highest = 0xFFFFFFFF;
    const i64 number = std::strtoll(text.c_str(), nullptr, 10);
    return static_cast<u32>(number > highest || number < -highest ? highest : number);
}

} // namespace

AttributeValue zeroValue(AttributeValueType type)
{
    switch (type) {
    case AttributeValueType::U32: break;
    case AttributeValueType::Double: return 0.0;
    case AttributeValueType::Lines: return LinesVector();
    case AttributeValueType::Rectangle: return Rect();
    case AttributeValueType::String: return std::string();
    case AttributeValueType::Waveform: return WaveformVector();
    case AttributeValueType::U64: return u64();
    case AttributeValueType::Bool: return Bool32();
    }
    return u32();
}

AttributeBinder::AttributeBinder(u32 id, AttributeValue value, Adaptor adaptor) : id_(id), adaptor_(adaptor)
{
    setValue(std::move(value));
}

void AttributeBinder::setValue(AttributeValue value)
{
    value_ = std::move(value);
    if (Rect* rect = std::get_if<Rect>(&value_)) *rect = Rect(rect->left, rect->width, rect->top, rect->height);
}

void AttributeBinder::transfer(GrabixAcqUnit& unit, Direction direction, Status& status)
{
    direction == Direction::apply ? apply(unit, status) : read(unit, status);
}

void AttributeBinder::apply(GrabixAcqUnit& unit, Status& status) const
{
    if (id_ == unbound) return;
    if (std::holds_alternative<WhiteBlackLevel_RelupE_mV>(adaptor_) && !isRelupEBoard(unit.board().info())) return;
    AttributeValue adapted = value_;
    adapt(adapted, adaptor_, Direction::apply);
    const Status applied = accessBoardOrUnit(unit, [&](AttributeOwner& owner, Status& attempt) {
        std::visit([&](const auto& value) { setAttributeValue(owner, id_, value, attempt); }, adapted);
    });
    if (applied.code() != GRABIX_ERROR_ATTRIBUTE_NOT_SETTABLE) status.merge(applied);
}

void AttributeBinder::read(GrabixAcqUnit& unit, Status& status)
{
    if (id_ == unbound) return;
    AttributeValue found = value_;
    status.merge(accessBoardOrUnit(unit, [&](AttributeOwner& owner, Status& attempt) {
        std::visit([&]<class T>(T& value) { value = getAttributeValue<T>(owner, id_, attempt); }, found);
    }));
    adapt(found, adaptor_, Direction::read);
    setValue(std::move(found));
}

void AttributeBinder::parseValue(const std::string& text)
{
    if (auto* number = std::get_if<u32>(&value_)) *number = parseU32(text);
    if (auto* truth = std::get_if<Bool32>(&value_)) *truth = Bool32(parseU32(text));
    if (auto* number = std::get_if<u64>(&value_)) *number = std::strtoull(text.c_str(), nullptr, 10);
    if (auto* number = std::get_if<double>(&value_)) *number = parseDouble(text);
    if (auto* string = std::get_if<std::string>(&value_)) *string = text;
}

std::string AttributeBinder::formatValue() const
{
    if (const auto* number = std::get_if<u32>(&value_)) return std::to_string(*number);
    if (const auto* truth = std::get_if<Bool32>(&value_)) return std::to_string(truth->value);
    if (const auto* number = std::get_if<u64>(&value_)) return std::to_string(*number);
    if (const auto* string = std::get_if<std::string>(&value_)) return '"' + *string + '"';
    if (const auto* number = std::get_if<double>(&value_)) {
        char text[32];
        return {text, std::to_chars(text, text + sizeof text, *number, std::chars_format::scientific, 14).ptr};
    }
    return {};
}

} // namespace camerafile
