/*
 * Keeps the gear bag on the main menu up to date, once a second, and opens the popup for a bag
 * that waits for a decision. The bags are read from the user data whenever they are needed, and
 * nothing but the time of the next update is kept here. The two click handlers first make sure
 * that the assets are downloaded.
 */
#include "game/store/MainMenuBag.h"

#include "engine/core/Application.h"
#include "engine/data/Localisation.h"
#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/ui/EventSystem.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/LootBoxManager.h"
#include "game/economy/records/LootBoxInfo.h"
#include "game/foundation/TimeUtil.h"
#include "game/menus/DownloadAssets.h"
#include "game/showroom/ThingPicture.h"
#include "game/store/LootBoxInfoPopup.h"
#include "game/store/LootBoxPopup.h"
#include "game/store/LootBoxRewardPopup.h"

using namespace Engine;
using Utils::TimeUtil::hasServerTime;

ENGINE_TYPE(MainMenuBag)

namespace {

const auto& bags() {
    return UserDataManager::Get<ZarvoNet::Qrux::UserData::LootBoxInfo>().data;
}

}  // namespace

void MainMenuBag::OnFrame() {
    constexpr double interval = 1;  // seconds
    const double now = Application::Current().clock.unscaledTime;
    if (now < nextUpdate) return;
    // Counted from now and not from the time that was planned, so a long pause is followed by one
    // update and not by a burst of them.
    nextUpdate = now + interval;
    UpdateLootbox();
}

void MainMenuBag::UpdateLootbox() {
    // Goes first, so that the lines below read the bags as this call leaves them.
    LootBoxManager::UpdateBoxes();
    const auto& bag = bags().currentLootBox;
    lootboxNode->SetActive(bag && hasServerTime());
    if (lootboxNode->isActiveItself()) {
        const bool isReady = LootBoxManager::isCurrentBoxReadyToOpen();
        lootboxGearBag->texture = Resources::Load<Texture>(ThingPicture::PictureOf(bag->rarityEnum));
        lootboxNameLabel->text = Localisation::Text(bag->nameLocalizeKey);
        lootboxUnlockNode->SetActive(!isReady);
        lootboxOpenNode->SetActive(isReady);
        lootboxTimeLabel->text =
            isReady ? "" : Utils::TimeUtil::ToUIString(LootBoxManager::GetCurrentBoxTimeLeft(), -10, true);
        lootboxCostLabel->text = std::to_string(LootBoxManager::GetInstantOpenLootBoxCost(*bag));
    }
    // When one of these conditions fails, the waiting bag stays where it is and the next update
    // tries again.
    if (!bags().temporaryLootBox || !hasServerTime() || !Popup<>::canComeUnasked()) return;
    Service<EventSystem>().BeginUnasked();
    LootBoxPopup::Open()->Init();
}

void MainMenuBag::OnClickOpenLootbox() {
    DownloadAssets::EnsureDownloadCompleted(*this, AssetBundleGroup::main).Done(*this, [] {
        // The bag is looked up when the download is done, not at the click. It may be gone by
        // then, which OpenBox accepts.
        LootBoxRewardPopup::OpenBox(bags().currentLootBox);
    });
}

void MainMenuBag::OnClickGearBoxInfo() {
    DownloadAssets::EnsureDownloadCompleted(*this, AssetBundleGroup::main).Done(*this, [] {
        if (const auto& bag = bags().currentLootBox) LootBoxInfoPopup::Open()->Init(*bag, false);
    });
}
