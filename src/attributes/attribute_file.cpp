#include "attributes/attribute_file.h"

#include <algorithm>
#include <charconv>

#include "attributes/attribute.h"
#include "grabix/attributes.h"
#include "platform/file.h"

namespace {

std::string writeValues(const AttributeOwner& owner)
{
    std::string text = std::to_string(owner.attributes().size()) + "\n";
    for (const auto& [id, attribute] : owner.attributes())
        text += std::to_string(id) + " " + attribute->writeValue() + "\n";
    return text;
}

bool takeId(std::string_view& text, u32& id)
{
    const char* const end = text.data() + text.size();
    const auto [next, error] = std::from_chars(text.data(), end, id);
    if (error != std::errc() || next == end || *next != ' ') return false;
    text.remove_prefix(next + 1 - text.data());
    return true;
}

// With the line ends that follow: they belong to the value when it is a text such as "\r\n".
void dropLine(std::string_view& text)
{
    text.remove_prefix(std::min(text.find('\n'), text.size()));
    text.remove_prefix(std::min(text.find_first_not_of("\r\n"), text.size()));
}

// False for a damaged text, of which nothing more may be read.
bool readValues(AttributeOwner& owner, std::string_view& text, Status& status)
{
    u32 count, id;
    if (!takeValue(text, count)) return false;
    for (i32 left = static_cast<i32>(count); left > 0; --left) {
        if (!takeId(text, id)) return false;
        Attribute* attribute = owner.getAttribute(id);
        if (!attribute) status.fail(GRABIX_ERROR_INVALID_ATTRIBUTE);
        if (!attribute || !canBeTakenOver(id))
            dropLine(text);
        else if (!attribute->readValue(text))
            return false;
    }
    return true;
}

} // namespace

void writeAttributeFile(const std::string& path, const AttributeOwner& board, const AttributeOwner& unit,
                        Status& status)
{
    const FileResult result = replaceFile(path, writeValues(board) + writeValues(unit));
    if (result == FileResult::cannotOpen) status.fail(GRABIX_ERROR_FILE_OPEN_FOR_WRITING);
    if (result == FileResult::cannotWrite) status.fail(GRABIX_ERROR_FILE_WRITE);
}

void readAttributeFile(const std::string& path, AttributeOwner& board, AttributeOwner& unit, Status& status)
{
    const std::optional<std::string> contents = readFile(path);
    std::string_view text = contents ? *contents : std::string_view();
    if (!contents || !readValues(board, text, status) || !readValues(unit, text, status))
        status.fail(GRABIX_ERROR_FILE_OPEN_FOR_READING);
}

bool canBeTakenOver(u32 id)
{
    switch (id) {
    case IMG_ATTR_SNAP_BUFFER:
    case IMG_ATTR_SNAP_BUFFER_SIZE:
    case IMG_ATTR_GRAB_BUFFER:
    case IMG_ATTR_GRAB_BUFFER_SIZE:
    case IMG_ATTR_HVSCALE: // reads as IMG_ATTR_HSCALE and sets IMG_ATTR_VSCALE too
        return false;
    default: return true;
    }
}
