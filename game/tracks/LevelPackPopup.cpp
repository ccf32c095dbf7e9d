/*
 * Sends one request that adds the shown track to the chosen pack or removes it, and shows the
 * server's answer or the failure. Init has to run first, as it fills the label and the choices
 * that UpdatePack reads back. The chosen position is kept in the preferences, so the next opening
 * starts with the same pack.
 */
#include "game/tracks/LevelPackPopup.h"

#include "engine/core/Application.h"
#include "engine/data/Localisation.h"
#include "engine/data/Type.h"
#include "game/backend/api/Tracks.h"
#include "game/menus/AlertPopup.h"
#include "game/menus/GenericErrorPopup.h"

#include <algorithm>

using namespace Engine;
using ZarvoNet::API::Qrux::UpdateLevelPack;

ENGINE_TYPE(LevelPackPopup)

namespace {

constexpr const char* lastPackKey = "level_pack_popup_pack_index";

// Gives 18 names: two extras, then tier1 to tier8, then zone1 to zone8. Preferences hold a
// position in this order, so a name put in before others shifts what a saved number means.
std::vector<std::string> packs() {
    std::vector<std::string> names{"extra1", "extra2"};
    for (const char* kind : {"tier", "zone"})
        for (int i = 1; i <= 8; ++i) names.push_back(kind + std::to_string(i));
    return names;
}

}  // namespace

void LevelPackPopup::Init(std::string id) {
    levelId->text = std::move(id);
    packDropdown->SetChoices(packs());
    const int last = static_cast<int>(packDropdown->choices.size()) - 1;
    // A saved position may lie outside the present list: with 18 packs, 25 becomes 17.
    packDropdown->SetValue(std::clamp(Application::Current().preferences.GetInt(lastPackKey), 0, last));
}

void LevelPackPopup::UpdatePack(bool isAddingTrack) {
    const int chosen = packDropdown->value();
    Application::Current().preferences.SetInt(lastPackKey, chosen);
    // The text of the choice is itself the id that is sent, so the names must be those the server
    // knows.
    UpdateLevelPack::Request request{.packId = packDropdown->choices[static_cast<size_t>(chosen)]};
    (isAddingTrack ? request.addLevelIds : request.removeLevelIds).emplace({levelId->text});
    const auto update = UpdateLevelPack::SendRequest(*this, request);
    update.Done(*this, [isAddingTrack](const auto& answer) {
        AlertPopup::ShowNonLocalized(
            AlertPopup::Type::Ok,
            Localisation::Text(isAddingTrack ? "Menus/MyTracksMenu/Add" : "Menus/MyTracksMenu/Remove"),
            answer.message);
    });
    update.Fail(*this, [](const Failure& failure) { GenericErrorPopup::Open()->Init(failure); });
}
