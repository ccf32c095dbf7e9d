/*
 * Turns the current offers into a screen of cards, in sections that follow each other from left to
 * right. Visit waits for the download and the server's time, then Init calls UpdateStore, which
 * sorts the offers and calls Fill when they or the height have changed. OnFrame repeats that every
 * ten seconds. `offers` and `widgets` run in step, index by index, and Init needs this to find the
 * card to scroll to. A completed purchase comes back from its card through onPurchaseComplete and
 * ends in a popup.
 */
#include "game/store/StoreMenu.h"

#include "engine/core/Application.h"
#include "engine/data/Localisation.h"
#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "engine/motion/Animation.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Rectangle.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/api/Accounts.h"
#include "game/economy/records/StoreInfo.h"
#include "game/foundation/StringExt.h"
#include "game/foundation/TimeUtil.h"
#include "game/menus/DownloadAssets.h"
#include "game/menus/GenericActivitySpinnerPopup.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/services/Analytics.h"
#include "game/store/ShowStoreOffersPopup.h"
#include "game/store/ShowStorePurchasePopup.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

using namespace Engine;
using StoreManager::StoreOffer;
using ZarvoNet::Qrux::UserData::StoreInfo;

ENGINE_TYPE(StoreMenu)

namespace {

// The order here is the order on the screen. Names must be in lower case, as SectionOf lowers the
// offer's own before it compares. An unknown name gives sections.size(), by which GetSortedOffers
// leaves the offer out.
constexpr std::array sections{"flash", "dailies", "regulars", "resources", "freebies", "ads"};
constexpr double updateStoreTime = 10;
constexpr float gap = 16;
constexpr float headerHeight = 64;

size_t SectionOf(const StoreOffer& offer) {
    return static_cast<size_t>(std::ranges::find(sections, StringExt::ToLower(offer.section)) -
                               sections.begin());
}

// Stands cards below each other as long as there is room, then begins the next column. Cards of a kind are
// all as high as lets them fill a column.
class Shelf {
public:
    explicit Shelf(Rectangle& wholeRoot) : root(wholeRoot), height(wholeRoot.size().y) {}

    void BeginSection(const StoreOffer& first) {
        EndSection();
        header =
            Resources::Load<Template>("Store/Header")->Instantiate(&root.object()).Find<StoreOfferHeader>();
        header->Init(first);
    }
    void Add(Rectangle& card) {
        const Vector2 size(card.size().x, HeightOf(card.size().y));
        // The 1 allows for rounding, since HeightOf makes cards that fill a column exactly. A
        // section starts with columnWidth 0, so its first card opens a column at `start` without a
        // gap. Narrower cards later take the width of their column.
        if (y + size.y > height + 1 || size.x > columnWidth) {
            left += columnWidth + (columnWidth > 0 ? gap : 0);
            columnWidth = size.x;
            y = headerHeight;
        }
        card.SetSize({columnWidth, size.y});
        card.SetCorner({0, 1});
        card.SetPosition({left, -y});
        y += size.y + gap;
    }
    /// Returns where the next section begins.
    float EndSection() {
        // Only now is the width of the section known, so the header is stretched here. The next
        // section begins one and a half gaps further: a last column at 500 that is 300 wide puts
        // it at 824.
        if (header) {
            auto& bar = *header->object().Find<Rectangle>();
            bar.SetCorner({0, 1});
            bar.SetPosition({start, 0});
            bar.SetWidth(left + columnWidth - start);
            start = left + columnWidth + gap + gap / 2;
        }
        left = start;
        columnWidth = 0;
        y = headerHeight;
        return start;
    }

private:
    float HeightOf(float wanted) const {
        constexpr float least = 0.95f;  // of what it wants, where one more has room then
        const float room = height - headerHeight + gap;
        // With a height of 664, room is 664 - 64 + 16 = 616; the extra gap is there because n
        // cards have n - 1 gaps. A card that wants 195 would fit twice, but at 95% it fits three
        // times (616 / 201.25 = 3.06), so each becomes 616 / 3 - 16 = 189.3 high. The floor of 1
        // shrinks a card that is too high to the whole column.
        return room / std::max(std::floor(room / (wanted * least + gap)), 1.f) - gap;
    }

    Rectangle& root;
    const float height;
    StoreOfferHeader* header = nullptr;
    // The order matters: `left` is initialised from `start`, so `start` has to be declared before
    // it.
    float start = Style::Number("margin"), left = start, columnWidth = 0, y = headerHeight;
};

// The wish is taken by value because the coroutine can go on after Visit has returned, when a
// reference to the caller's wish might dangle.
Promise<> OpenWhenReady(Component& listener, StoreMenu::Wish wish) {
    co_await DownloadAssets::EnsureDownloadCompleted(listener, AssetBundleGroup::main);
    if (!Utils::TimeUtil::hasServerTime()) {
        const auto answer = GenericActivitySpinnerPopup::Wait(
            Localisation::Text("Menus/Main/StoreOpens"),
            [](Component& host) { return ZarvoNet::API::GetServerTime::SendRequest(host); });
        const std::vector both{answer.Then([] {})};
        // This waits for the answer whichever way it ends, and the test below then tells failure
        // from success. Without the time the store does not open.
        co_await AllSettled(both);
        if (answer.isRejected()) {
            GenericErrorPopup::Open()->Init(Localisation::Text("Menus/Main/NoStoreTitle"),
                                            Localisation::Text("Menus/Main/NoStore"));
            co_return;
        }
    }
    StoreMenu::Open()->Init(wish);
}

}  // namespace

void StoreMenu::Visit(const Wish& wish) {
    if (auto* store = dynamic_cast<StoreMenu*>(current()))
        store->Init(wish);
    else
        OpenWhenReady(Application::Current().helper(), wish);
}

std::vector<StoreOffer> StoreMenu::GetSortedOffers(const std::vector<StoreOffer>& shown) {
    std::vector<StoreOffer> sorted;
    // An offer that can no longer be had stays if it was shown, so that a bought card does not
    // vanish under the player's hand. One that has left currentStoreOffers goes in either case.
    for (const StoreOffer& offer : UserDataManager::Get<StoreInfo>().data.currentStoreOffers)
        if (SectionOf(offer) < sections.size() &&
            (offer.isAvailable() || std::ranges::count(shown, offer) > 0))
            sorted.push_back(offer);
    // Section first, then the lower sectionPriority. Equal ones keep the order of the record, so
    // the list does not change between updates without cause.
    std::ranges::stable_sort(sorted, {}, [](const StoreOffer& offer) {
        return std::pair(SectionOf(offer), offer.sectionPriority);
    });
    return sorted;
}

std::shared_ptr<Template> StoreMenu::GetStoreOfferTemplate(const StoreOffer& offer) {
    // Sizes 3 and above 4 are logged and still get the small card, so the store stays usable.
    if (offer.offerSpace == 3 || offer.offerSpace > 4)
        Log::Error("Trying to use an offerSpace size that we do not have");
    return Resources::Load<Template>(offer.offerSpace == 4   ? "Store/OfferLarge"
                                     : offer.offerSpace == 2 ? "Store/OfferWide"
                                                             : "Store/Offer");
}

void StoreMenu::Init(const StoreOffer& scrollToOffer) {
    Init([&](const StoreOffer& offer) { return offer == scrollToOffer; });
}

void StoreMenu::Init(const Wish& wish) {
    UpdateStore();
    if (!wish) return;
    const auto shown = std::ranges::find_if(offers, wish);
    if (shown == offers.end()) return;
    // Fill makes exactly one widget for each offer, in the same order, so the index holds for
    // both.
    const auto& widget = widgets[static_cast<size_t>(shown - offers.begin())];
    const float left = widget->object().Find<Rectangle>()->offsetMin.x;
    scroller->SetScrolled({std::max(left - Style::Number("margin"), 0.f), 0});
    // Who had it before his eyes already sees that it is the answer.
    Animate(*this).Unscaled().ShakeScale(widget->object(), 0.04f, 0.6, 3);
}

std::string StoreMenu::localizedTitle() const {
    return Localisation::Text("Menus/Store/Title");
}

void StoreMenu::OnEnter() {
    Analytics::EventWithoutParameters("store_open");
    UserDataManager::Get<StoreInfo>().Download(*this);
}

void StoreMenu::OnFrame() {
    if (Application::Current().clock.unscaledTime >= nextUpdate || storeOfferRoot->size().y != filledHeight)
        UpdateStore();
    ShowStoreOffersPopup::ShowNewOffers();
}

void StoreMenu::UpdateStore() {
    nextUpdate = Application::Current().clock.unscaledTime + updateStoreTime;
    StoreManager::UpdateStoreOffers();
    // The new list is made from the old one before the exchange replaces it, and `shown` then
    // holds the old one for the comparisons below.
    const auto shown = std::exchange(offers, GetSortedOffers(offers));
    // An empty old list means the first filling, which is not a change under the player's eyes.
    if (shown != offers && !shown.empty()) Service<EventSystem>().BeginUnasked();
    // Card heights are worked out from the height of the root, so a new height needs a new layout
    // even when the offers are the same.
    if (shown != offers || storeOfferRoot->size().y != filledHeight) Fill();
}

void StoreMenu::Fill() {
    storeOfferRoot->object().RemoveChildren();
    widgets.clear();
    filledHeight = storeOfferRoot->size().y;
    Shelf shelf(*storeOfferRoot);
    const StoreOffer* last = nullptr;
    for (const StoreOffer& offer : offers) {
        if (!last || SectionOf(*last) != SectionOf(offer)) shelf.BeginSection(offer);
        last = &offer;
        SceneObject& card = GetStoreOfferTemplate(offer)->Instantiate(&storeOfferRoot->object());
        auto& widget = *card.Find<StoreOfferWidget>();
        widget.Initialize(offer);
        // The offer is captured as a copy, since a later update can replace `offers` while this
        // card's purchase is still to come.
        widget.onPurchaseComplete.Add(*this, [this, offer](const StoreManager::Purchase& purchase) {
            ShowRewardToPlayer(offer, purchase);
        });
        widgets.emplace_back(widget);
        shelf.Add(*card.Find<Rectangle>());
    }
    storeOfferRoot->SetWidth(shelf.EndSection());
}

void StoreMenu::ShowRewardToPlayer(const StoreOffer& offer, const StoreManager::Purchase& purchase) {
    auto* popup = ShowStorePurchasePopup::Open();
    popup->Init(Localisation::Text(offer.nameLocKey), purchase.reward, purchase.result);
    // The store may be gone when the popup closes, and a refill may have removed single cards,
    // hence both checks. The stats are renewed because the player may have equipped something
    // meanwhile.
    popup->onClose = [self = Ref(*this)] {
        if (!self) return;
        for (const auto& widget : self->widgets)
            if (widget) widget->UpdateStats();
    };
}
