/*
 * Offers a closed zone for sale. Show fills in the three requirements and remembers the zone, its
 * button and the menu; from then on each frame moves the content along with that button. A
 * purchase checks the requirements again, pays, saves, and hands control back to the menu, which
 * opens the new zone.
 */
#include "game/career/CareerBuyZonePopup.h"

#include "engine/data/Localisation.h"
#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "game/career/CareerMenu.h"
#include "game/economy/CareerManager.h"
#include "game/economy/Wallet.h"
#include "game/services/Analytics.h"

#include <algorithm>

using namespace Engine;
using ZarvoNet::Qrux::Wallet;

ENGINE_TYPE(CareerBuyZonePopup)

namespace {

std::string TextOf(const char* term, const char* parameter, std::string value) {
    return Localisation::Text(term, {{parameter, std::move(value)}});
}

}  // namespace

void CareerBuyZonePopup::Show(int zoneNumber, CareerZoneButton& button, CareerMenu& menu) {
    zone = zoneNumber;
    zoneButton = button;
    careerMenu = menu;
    const Price price{.soft = CareerManager::GetRequiredSoftCurrency(zone)};
    const int level = CareerManager::GetRequiredLevel(zone);
    zoneLabel->text = Localisation::Text("Zone_" + std::to_string(zone));
    // For zone 3 this names Zone_2, the zone that has to be completed first.
    ShowRequirement(0, TextOf("Menus/Career/WinZone", "ZONE", "Zone_" + std::to_string(zone - 1)),
                    CareerMenu::HasCompletedEnoughToUnlockZone(zone));
    ShowRequirement(1, TextOf("Menus/Career/Level", "LEVEL", std::to_string(level)),
                    CareerMenu::HasLevelEnoughToUnlockZone(zone));
    ShowRequirement(2, price.ToStringWithSprites(), CareerMenu::HasSoftCurrencyEnoughToUnlockZone(zone));
    const bool meetsRequirements = CareerMenu::HasEnoughToUnlockZone(zone);
    buyButton->isInteractable = meetsRequirements;
    object().SetActive(true);
    Analytics::CareerClickUnlockZone(zone, meetsRequirements);
}

void CareerBuyZonePopup::ShowRequirement(size_t index, const std::string& text, bool isMet) const {
    // Show passes the indices 0 to 2, so both lists need at least three entries, in the same
    // order.
    requirementLabels[index]->text = text;
    requirementLabels[index]->colour = Style::ColourOf(isMet ? "ink" : "dust");
    requirementMarks[index]->texture = Resources::Load<Texture>(isMet ? "Icons/check" : "Icons/lock");
    requirementMarks[index]->colour = Style::ColourOf(isMet ? "lagoon" : "dust");
}

// Over the zone's button while the list scrolls, and never with its corner beyond the edge of the screen.
void CareerBuyZonePopup::OnFrame() {
    // Until the first Show there is no button to follow.
    if (!zoneButton) return;
    const Rectangle& room = *object().Find<Rectangle>();
    // How far the content may move from the middle to either side. A room 1000 wide, content of
    // 400 and a margin of 20 leave 280, so a button at 350 holds the content at 280. The content
    // must fit between both margins, since std::clamp needs its lower bound not to exceed the
    // upper.
    const float free = (room.size().x - contentRoot->size().x) / 2 - Style::Number("margin");
    const Vector3 middle = zoneButton->object().transform.position();
    const float x = object().transform.ToLocal(middle).x;
    contentRoot->SetPosition({std::clamp(x, -free, free), contentRoot->position().y});
}

void CareerBuyZonePopup::OnClickBuyZone() {
    // What Show found may have changed since, so ownership and all requirements are asked again
    // before money is spent.
    if (!buyButton->isInteractable || Service<Wallet>().OwnsZone(zone) ||
        !CareerMenu::HasEnoughToUnlockZone(zone))
        return;
    // Closes the button before the purchase, so that a second click ends at the check above.
    buyButton->isInteractable = false;
    Service<Wallet>().BuyZone(zone, {.soft = CareerManager::GetRequiredSoftCurrency(zone)},
                              "career_buy_zone_popup");
    Service<Wallet>().Save();
    Service<Wallet>().Synchronize();
    Hide();
    // Comes after the purchase, so that the menu draws the zone with its new state.
    careerMenu->Init(zone);
}
