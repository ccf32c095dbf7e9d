/*
 * Switches between the pages of the garage and keeps the open one in currentTab. Entering hides
 * the tabs and opens the page that the tab bar has chosen; a change of page leaves the old tab
 * before it enters the new one. Closing goes through the bike tab's question about parts that
 * still wait.
 */
#include "game/garage/GarageMenu.h"

#include "engine/core/Application.h"
#include "engine/data/Localisation.h"
#include "engine/data/Type.h"
#include "game/economy/Wallet.h"
#include "game/services/Analytics.h"
#include "game/showroom/MenuBackground.h"

using namespace Engine;
using ZarvoNet::Qrux::Wallet;

ENGINE_TYPE(GarageMenu)

std::string GarageMenu::localizedTitle() const {
    return Localisation::Text("Menus/Garage/Title");
}

void GarageMenu::BeforeEnter() {
    Analytics::EventWithoutParameters("inventory_open");
    auto& preferences = Application::Current().preferences;
    preferences.Remove(Wallet::unseenItemsKey);
    preferences.Save();
    // Without this, OnClickChangePage would find the same tab still open and return before filling
    // it again.
    OnLeave();  // it may only be the language that has changed
    for (const auto& tab : garageTabs) tab->object().SetActive(false);
    OnClickChangePage(pages->chosen());
}

void GarageMenu::OnClickChangePage(int newPage) {
    InventoryTab& tab = *garageTabs[static_cast<size_t>(newPage)];
    if (currentTab == &tab) return;
    OnLeave();
    currentTab = tab;
    tab.object().SetActive(true);
    tab.OnEnter();
}

void GarageMenu::OnLeave() {
    if (!currentTab) return;
    currentTab->OnLeave();
    currentTab->object().SetActive(false);
    currentTab = {};
}

void GarageMenu::OnClickClose() {
    // If the player cancels the question, Close is not called and the menu stays open.
    ShowEquipDialog([this] { Close(); });
}

void GarageMenu::Show(const ZarvoNet::Qrux::UserData::Equipment& equipment) {
    MenuBackground::Load().Show(equipment);
}
