/*
 * Writes a price as a bare number or as rich text with currency sprites.
 */
#include "game/economy/Price.h"

#include "engine/data/Localisation.h"
#include "game/foundation/NumberUtil.h"

using Utils::NumberUtil::FormatNumber;

std::string Price::ToString() const {
    // Soft 10 with hard 5 gives "10"; amounts below 1 count as absent.
    return std::to_string(soft >= 1 ? soft : hard >= 1 ? hard : 0);
}

std::string Price::ToStringWithSprites() const {
    std::string text;
    if (hard != 0) text += "<sprite name=currency hard> " + FormatNumber(hard) + ' ';
    if (soft != 0) text += "<sprite name=currency soft> " + FormatNumber(soft) + ' ';
    return text.empty() ? Engine::Localisation::Text("Store/Free") : text;
}
