#include "game/account/SelectNationPopup.h"

#include "engine/core/PerRun.h"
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
    int nation = -1;  ///< none yet
    int region = 0;
};
PerRun<Selection> lastSelection;

template <class T>
int IndexOf(const std::vector<T>& all, const T* wanted) {
    return wanted ? static_cast<int>(wanted - all.data()) : 0;
}

template <class T>
std::vector<std::string> NamesOf(const std::vector<T>& all) {
    std::vector<std::string> names;
    for (const T& each : all) names.push_back(each.name);
    return names;
}

}  // namespace

void SelectNationPopup::OnCreate() {
    Popup::OnCreate();
    nationDropdown->SetChoices(NamesOf(UserNation::nations()));
    const Profile& profile = UserDataManager::Get<Profile>().data;
    if (const UserNation* own = profile.nation())
        return Select(IndexOf(UserNation::nations(), own), IndexOf(own->regions, profile.region()));
    if (lastSelection->nation >= 0) return Select(lastSelection->nation, lastSelection->region);

    selectScreen->SetActive(false);
    loadingScreen->SetActive(true);
    CountryDetector::FindCountryCode(*this).Done(*this, [this](const std::string& code) {
        const UserNation* found = UserNation::GetNation(code);
        Select(IndexOf(UserNation::nations(), found ? found : UserNation::GetNation("US")), 0);
    });
}

const UserNation& SelectNationPopup::nation() const {
    return UserNation::nations().at(static_cast<size_t>(nationDropdown->value()));
}

void SelectNationPopup::Select(int nationIndex, int regionIndex) {
    loadingScreen->SetActive(false);
    selectScreen->SetActive(true);
    nationDropdown->SetValue(nationIndex);
    OnChangeNation(nationIndex);
    regionDropdown->SetValue(regionIndex);
}

void SelectNationPopup::OnChangeNation(int index) {
    *lastSelection = {.nation = index};
    regionDropdown->SetChoices(NamesOf(nation().regions));
    regionDropdown->object().SetActive(!nation().regions.empty());
}

void SelectNationPopup::OnChangeRegion(int index) {
    lastSelection->region = index;
}

void SelectNationPopup::OnClickContinue() {
    const auto& regions = nation().regions;
    auto& profile = UserDataManager::Get<Profile>();
    profile.data.SetNation(
        &nation(), regions.empty() ? nullptr : &regions.at(static_cast<size_t>(regionDropdown->value())));
    profile.Save();
    Analytics::SelectNationAndRegion(profile.data.nationKey, profile.data.regionKey);
    if (onContinue) onContinue();
    Close();
}
