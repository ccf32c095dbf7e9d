/*
 * Lets the player pick a nation and region and stores them in his profile. OnCreate starts from
 * the profile, else from what was picked earlier in this run, else from the detected country, and
 * the last of these shows the loading screen meanwhile. All three ways end in Select. The value of
 * the nation dropdown is an index into the sorted nations, and lastSelection follows the
 * dropdowns, so a popup that was left without continuing can reopen where it stood.
 */
#include "game/account/SelectNationPopup.h"

#include "engine/core/PerRun.h"
#include "engine/data/Culture.h"
#include "engine/data/Type.h"
#include "game/backend/CountryDetector.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Profile.h"
#include "game/services/Analytics.h"

#include <algorithm>

using namespace Engine;
using ZarvoNet::Qrux::UserNation;
using ZarvoNet::Qrux::UserData::Profile;

ENGINE_TYPE(SelectNationPopup)

namespace {

struct Selection {
    const UserNation* nation = nullptr;  ///< none yet
    int region = 0;
};
PerRun<Selection> lastSelection;

}  // namespace

void SelectNationPopup::OnCreate() {
    Popup::OnCreate();
    for (const UserNation& each : UserNation::nations()) nations.push_back(&each);
    std::ranges::sort(nations, [](const UserNation* one, const UserNation* other) {
        return Culture::Current().Compare(one->localizedName(), other->localizedName()) < 0;
    });
    std::vector<std::string> names;
    // Made after the sort, so that choice i is the name of nations[i]; nation() and Select rely on
    // that.
    for (const UserNation* each : nations) names.push_back(each->localizedName());
    nationDropdown->SetChoices(std::move(names));
    const Profile& profile = UserDataManager::Get<Profile>().data;
    // The region's index is its distance from the start of the nation's own list: a pointer to the
    // third region gives 2. Without a region it is 0.
    if (const UserNation* own = profile.nation())
        return Select(*own, profile.region() ? static_cast<int>(profile.region() - own->regions.data()) : 0);
    // The region goes in by value, which matters because OnChangeNation, called within Select,
    // sets the stored one back to 0.
    if (lastSelection->nation) return Select(*lastSelection->nation, lastSelection->region);

    selectScreen->SetActive(false);
    loadingScreen->SetActive(true);
    CountryDetector::FindCountryCode(*this).Done(*this, [this](const std::string& code) {
        const UserNation* found = UserNation::GetNation(code);
        Select(found ? *found : *UserNation::GetNation("US"), 0);
    });
}

const UserNation& SelectNationPopup::nation() const {
    return *nations.at(static_cast<size_t>(nationDropdown->value()));
}

void SelectNationPopup::Select(const UserNation& chosen, int regionIndex) {
    loadingScreen->SetActive(false);
    selectScreen->SetActive(true);
    nationDropdown->SetValue(static_cast<int>(std::ranges::find(nations, &chosen) - nations.begin()));
    // Fills in the regions of the new nation first, so that the index set next counts in the right
    // list.
    OnChangeNation();
    regionDropdown->SetValue(regionIndex);
}

// Replaces the whole Selection, so the region returns to 0: an index into another nation's list
// would mean nothing here.
void SelectNationPopup::OnChangeNation() {
    *lastSelection = {.nation = &nation()};
    std::vector<std::string> names;
    for (const auto& region : nation().regions) names.push_back(region.name);
    regionDropdown->object().SetActive(!names.empty());
    regionDropdown->SetChoices(std::move(names));
}

void SelectNationPopup::OnChangeRegion(int index) {
    lastSelection->region = index;
}

void SelectNationPopup::OnClickContinue() {
    // A nation without regions is saved with a null region, and the value of the hidden dropdown
    // is not read.
    const auto& regions = nation().regions;
    auto& profile = UserDataManager::Get<Profile>();
    profile.data.SetNation(
        &nation(), regions.empty() ? nullptr : &regions.at(static_cast<size_t>(regionDropdown->value())));
    profile.Save();
    Analytics::SelectNationAndRegion(profile.data.nationKey, profile.data.regionKey);
    if (onContinue) onContinue();
    Close();
}
