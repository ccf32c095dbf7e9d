/*
 * Fills the profile menu for one rider. Name, picture, trophies and league are set here, while the
 * statistics and the track list are handed on to two components that get the id themselves. For
 * another rider the name comes later, from a server request. Setup ends by applying the chosen
 * tab, so the panels match the tab bar from the start.
 */
#include "game/hub/HUDProfile.h"

#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/UserName.h"
#include "game/backend/api/Accounts.h"
#include "game/economy/VersusRanking.h"
#include "game/economy/records/Versus.h"
#include "game/foundation/NumberUtil.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(HUDProfile)

void HUDProfile::Setup(const std::string& userId) {
    const ZarvoNet::GlobalSettings& settings = Service<ZarvoNet::GlobalSettings>();
    // The player's own id counts as his own profile just like an empty one. The credential can be
    // null, hence the check before IsMe.
    const bool isOwn = userId.empty() || (settings.credential && settings.credential->IsMe(userId));
    username->text = isOwn ? settings.playerUsername() : "";
    username->colour = Style::ColourOf(isOwn ? "sun" : "chalk");
    picture->isOpponent = !isOwn;
    if (isOwn) {
        picture->LoadAvatar();
    } else {
        picture->LoadAvatar(userId);
        ZarvoNet::API::Qrux::GetUser::SendRequest(*this, {.userId = userId})
            .Done(*this, [this](const auto& answer) { username->text = NameOf(answer.user); });
    }
    const auto& versus = UserDataManager::Get<ZarvoNet::Qrux::UserData::Versus>().data;
    ownTrophies->SetActive(isOwn);
    noTrophies->SetActive(!isOwn);
    trophies->text = Utils::NumberUtil::FormatNumber(versus.trophies);
    // A tier below 1 is looked up as 1, so tier 0 shows the league of tier 1.
    league->SetTerm(VersusRanking::GetRanking(std::max(versus.tier, 1)).localizationKey);
    player->Setup(userId);
    // The list gets the real id in place of an empty one as soon as there is a credential.
    tracks->Setup(isOwn && settings.credential ? settings.credential->userId : userId);
    OnChangeTab(tabs->chosen());
}

std::string HUDProfile::localizedTitle() const {
    return Localisation::Text("Menus/Profile/Title");
}

void HUDProfile::OnChangeTab(int tab) {
    for (int i = 0; i < std::ssize(panels); ++i) panels[static_cast<size_t>(i)]->SetActive(i == tab);
}
