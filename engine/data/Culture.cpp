#include "engine/data/Culture.h"

#include <cstdlib>
#include <memory>
#include <stdexcept>

#include <unicode/coll.h>
#include <unicode/unistr.h>

namespace Engine {
namespace {

const Culture* current = &Culture::english;

icu::Locale LocaleOf(const Culture& culture) {
    return icu::Locale(std::string(culture.language).c_str());
}

}  // namespace

std::string Culture::ToLower(std::string_view text) const {
    std::string small;
    icu::UnicodeString::fromUTF8(text).toLower(LocaleOf(*this)).toUTF8String(small);
    return small;
}

int Culture::Compare(std::string_view first, std::string_view second, bool ignoresCase) const {
    UErrorCode error = U_ZERO_ERROR;
    const std::unique_ptr<icu::Collator> order(icu::Collator::createInstance(LocaleOf(*this), error));
    if (U_FAILURE(error)) throw std::runtime_error("No order of letters: " + std::string(u_errorName(error)));
    order->setStrength(ignoresCase ? icu::Collator::SECONDARY : icu::Collator::TERTIARY);
    return order->compareUTF8(first, second, error);
}

const Culture& Culture::Current() {
    return *current;
}

void Culture::SetCurrent(const Culture& culture) {
    current = &culture;
}

const Culture& Culture::OfDevice() {
    for (const char* name : {"LC_ALL", "LC_NUMERIC", "LANG"})
        if (const char* locale = std::getenv(name); locale && *locale)
            return std::string_view(locale).starts_with(swedish.language) ? swedish : english;
    return english;
}

}  // namespace Engine
