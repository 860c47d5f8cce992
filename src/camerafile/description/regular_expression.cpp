#include "camerafile/description/regular_expression.h"

#include <algorithm>
#include <new>

namespace camerafile {

RegularExpression::RegularExpression(const char* pattern, u32 options)
{
    int error = 0;
    PCRE2_SIZE place = 0;
    code_.reset(
        pcre2_compile(reinterpret_cast<PCRE2_SPTR>(pattern), PCRE2_ZERO_TERMINATED, options, &error, &place, nullptr));
    if (code_) matches_.reset(pcre2_match_data_create_from_pattern(code_.get(), nullptr));
    if (!matches_) throw std::bad_alloc();
}

bool RegularExpression::search(std::string_view subject, std::size_t start)
{
    subject_ = subject;
    const int result = pcre2_match(code_.get(), reinterpret_cast<PCRE2_SPTR>(subject_.data()), subject_.size(), start,
                                   0, matches_.get(), nullptr);
    matchCount_ = std::max(result, 0);
    if (result == PCRE2_ERROR_NOMEMORY) throw std::bad_alloc();
    return matchCount_ > 0;
}

std::string RegularExpression::getMatch(u32 item) const
{
    if (item >= matchCount_) return {};
    const PCRE2_SIZE* range = pcre2_get_ovector_pointer(matches_.get()) + 2 * item;
    if (range[0] == PCRE2_UNSET) return {};
    return std::string(subject_.substr(range[0], range[1] - range[0]));
}

} // namespace camerafile
