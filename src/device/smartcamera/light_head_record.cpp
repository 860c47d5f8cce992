#include "device/smartcamera/light_head_record.h"

#include <algorithm>
#include <cstddef>
#include <cstdlib>
#include <cstring>

#include "platform/text.h"

static_assert(sizeof(GrabixLightHeadConfiguration) == 6056 && offsetof(GrabixLightHeadConfiguration, version) == 4);
static_assert(offsetof(GrabixLightHeadConfiguration, payload) == 3468 &&
              offsetof(GrabixLightHeadConfiguration, curve) == 5536);

namespace {

constexpr std::size_t crcDigits = 8;

u32 crc32(std::string_view text)
{
    constexpr u32 reflectedPolynomial = 0xEDB88320;
    u32 crc = 0xFFFFFFFF;
    for (const u8 byte : text) {
        crc ^= byte;
        for (int bit = 0; bit < 8; ++bit) crc = crc >> 1 ^ (crc & 1 ? reflectedPolynomial : 0);
    }
    return ~crc;
}

u64 readHexadecimal(std::string_view digits)
{
    return std::strtoull(std::string(digits).c_str(), nullptr, 16);
}

bool hasValidCrc(std::string_view payload)
{
    if (payload.size() <= crcDigits) return false;
    const std::size_t length = payload.size() - crcDigits;
    return crc32(payload.substr(0, length)) == readHexadecimal(payload.substr(length));
}

// Removes the text up to and including the first such character. Returns false if there is none.
bool skipPast(std::string& text, char character)
{
    const std::size_t place = text.find(character);
    if (place != text.npos) text.erase(0, place + 1);
    return place != text.npos;
}

// The payload is hexadecimal, and ends with a checksum. The decoded text has the form "algorithm;continuous
// current;duty cycle;curve".
std::optional<LightHeadConfiguration> parsePayload(std::string_view payload)
{
    if (!hasValidCrc(payload) || payload.size() % 2 != 0) return {};
    std::string decoded;
    for (std::size_t i = 0; i < payload.size() - crcDigits; i += 2)
        decoded += static_cast<char>(readHexadecimal(payload.substr(i, 2)));
    std::string text = decoded.c_str(); // up to the first 0

    LightHeadConfiguration head;
    const u64 algorithm = std::strtoull(text.c_str(), nullptr, 0);
    if (algorithm != 0 || !skipPast(text, ';')) return {};
    head.maxCurrentContinuous = parseDouble(text);
    if (!skipPast(text, ';')) return {};
    head.maxDutyCycleStrobed = parseDouble(text);
    if (!skipPast(text, ';')) return {};
    head.curve = parseCurvePoints(text.substr(std::min(text.find('('), text.size())));
    if (head.curve.empty()) return {};
    return head;
}

std::optional<LightHeadConfiguration> copyPlainLimits(const LightHeadRecord& record)
{
    if (!isUsable(record) || record.curveCount > GRABIX_MAX_CURVE_POINTS) return {};
    LightHeadConfiguration head;
    head.maxCurrentContinuous = record.maxCurrentContinuous;
    head.maxDutyCycleStrobed = record.maxDutyCycleStrobed;
    head.curve.resize(record.curveCount);
    for (std::size_t i = 0; i < head.curve.size(); ++i) head.curve[i] = {record.curve[i].x, record.curve[i].y};
    return head;
}

bool areTerminated(const auto&... texts)
{
    return (std::memchr(texts, 0, sizeof texts) && ...);
}

} // namespace

std::string makeFullKey(const LightHeadRecord& record)
{
    std::string key;
    for (const char* part : {record.identity1, record.identity2, record.identity3, record.identity4}) {
        if (!*part) return {};
        key.append(key.empty() ? "" : "::").append(part);
    }
    return *record.entrySigner ? key + "::" + record.entrySigner : key;
}

bool isUsable(const LightHeadRecord& record)
{
    return *record.payload ? hasValidCrc(record.payload) : record.algorithm == 0 && record.curveCount > 0;
}

std::vector<LightHeadConfiguration::Point> parseCurvePoints(std::string_view text)
{
    constexpr std::size_t longestItem = 127;
    std::vector<LightHeadConfiguration::Point> points;
    for (std::size_t end; (end = text.find(')')) != text.npos && end != 0; text.remove_prefix(end + 1)) {
        std::string item(text.substr(0, std::min(end, longestItem)));
        if (points.size() == GRABIX_MAX_CURVE_POINTS || !skipPast(item, '(')) return {};
        const double duration = parseDouble(item);
        if (!skipPast(item, ',')) return {};
        points.push_back({duration, parseDouble(item)});
    }
    return points;
}

std::optional<LightHeadConfiguration> decodeLightHead(const LightHeadRecord& record)
{
    if (!areTerminated(record.identity1, record.identity2, record.identity3, record.identity4, record.signerName,
                       record.signerPublicKey, record.masterSignerName, record.masterSignature, record.entrySigner,
                       record.entrySignature, record.payload))
        return {};
    std::optional<LightHeadConfiguration> head =
        *record.payload ? parsePayload(record.payload) : copyPlainLimits(record);
    if (head) head->lightHeadName = makeFullKey(record);
    return head;
}
