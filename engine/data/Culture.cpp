/*
 * Lowers and compares UTF-8 text by the rules of a language, using ICU, and remembers the
 * program's current culture. That choice counts only for the run in which it was made.
 */
#include "engine/data/Culture.h"

#include "engine/core/PerRun.h"

#include <memory>
#include <stdexcept>

#include <unicode/coll.h>
#include <unicode/unistr.h>

namespace Engine {
namespace {

const Culture* current = &Culture::english;
int run = -1;  // of the application, for which it was set; helper threads read it, too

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
    // Secondary strength still tells accents apart but not case; tertiary tells both apart.
    order->setStrength(ignoresCase ? icu::Collator::SECONDARY : icu::Collator::TERTIARY);
    return order->compareUTF8(first, second, error);
}

const Culture& Culture::Current() {
    // A culture set in an earlier run no longer counts, and English takes its place.
    return run == RunNumber() ? *current : english;
}

void Culture::SetCurrent(const Culture& culture) {
    // Keeps the address alone, so the culture must outlive its use as the current one.
    current = &culture;
    run = RunNumber();
}

const Culture& Culture::Of(std::string_view language) {
    // Any language other than Swedish gets English.
    return language == swedish.language ? swedish : english;
}

}  // namespace Engine
