/*
 * Lets the player choose what becomes of a new bag while another may be on its way. Both bags lie
 * in the player's LootBoxInfo, which LootBoxManager works on; Update reads them anew every second
 * and after a decision, and closes the popup when nothing is left to decide. Moving a bag comes
 * first, and what it stands for is done on arrival. As long as inputSwitch is held, OnFrame stands
 * still, so neither the countdown nor a regular Update disturbs the animation.
 */
#include "game/store/LootBoxPopup.h"

#include "engine/core/Application.h"
#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "engine/motion/Animation.h"
#include "engine/ui/Chooser.h"
#include "engine/ui/EventSystem.h"
#include "game/backend/UserDataManager.h"
#include "game/economy/LootBoxManager.h"
#include "game/economy/Wallet.h"
#include "game/economy/records/LootBoxInfo.h"
#include "game/foundation/NumberUtil.h"
#include "game/foundation/TimeUtil.h"
#include "game/menus/AlertPopup.h"
#include "game/store/LootBoxInfoPopup.h"
#include "game/store/LootBoxRewardPopup.h"

#include <utility>

using namespace Engine;
using Utils::NumberUtil::FormatNumber;
using ZarvoNet::Qrux::Wallet;

ENGINE_TYPE(LootBoxPopup)

namespace {

auto& info() {
    return UserDataManager::Get<ZarvoNet::Qrux::UserData::LootBoxInfo>().data;
}

std::string Countdown(TimeSpan time) {
    return Utils::TimeUtil::ToUIString(time, -10, true);
}

}  // namespace

void LootBoxPopup::Init(const LootBoxManager::LootBox& newLootBox) {
    // Has to come first: Update closes the popup when it finds no waiting bag.
    LootBoxManager::ReceiveTemporaryLootBox(newLootBox);
    Init();
}

void LootBoxPopup::Init() {
    Update();
}

void LootBoxPopup::OnFrame() {
    if (inputSwitch) return;
    const Clock& clock = Application::Current().clock;
    // The time stands still while another popup is the current one.
    if (current() == this) secondsToDecide -= clock.steadyFrameTime;
    if (clock.unscaledTime >= nextUpdate) Update();
}

void LootBoxPopup::Update() {
    nextUpdate = Application::Current().clock.unscaledTime + 1;
    LootBoxManager::UpdateBoxes();
    const auto& waiting = info().temporaryLootBox;
    // The seconds count only for the bag that they were set for. When a bag is seen for the first
    // time waitingBag differs, so the initial 0 does not throw it away.
    if (waiting && waiting->id == waitingBag && secondsToDecide <= 0)
        LootBoxManager::DiscardTemporaryLootBox();
    // waiting is tested again because it refers to the record itself, and the bag may just have
    // been discarded. Another id starts a new five minutes; the same id leaves the seconds alone.
    if (waiting && std::exchange(waitingBag, waiting->id) != waiting->id) secondsToDecide = 5 * 60;
    const auto& current = info().currentLootBox;
    // Without a new bag the popup stays only when dismantling has completed the current one, for
    // as long as that is there to be opened.
    if (!waiting && !(hasCompletedBag && current)) return Close();
    newBox->Show(waiting);
    currentBox->Show(current);
    closeButton->SetActive(!waiting);
    softLabel->text = FormatNumber(Service<Wallet>().softAmount());
    hardLabel->text = FormatNumber(Service<Wallet>().hardAmount());
    if (!waiting) return;
    dismantleLabel->text =
        Localisation::Text("Menus/Bags/Dismantle", {{"TIME", Countdown(waiting->dismantleEffect)}});
    waitLabel->text =
        Localisation::Text("Menus/Bags/Wait", {{"TIME", Countdown(TimeSpan::Seconds(secondsToDecide))}});
    hintLabel->text = Hint();
    const int left = info().GetDismantlesLeft();
    dismantlesLeftLabel->text =
        Localisation::Text("Menus/Bags/DismantlesLeft", {{"COUNT", std::to_string(left)}});
    // The new bag can start only in an empty place. Dismantling needs a bag there that is not
    // ready yet, and a dismantle that is left.
    assignNewBoxButton->isInteractable = !current;
    const bool isOpening = current && !LootBoxManager::isCurrentBoxReadyToOpen();
    dismantleNewBoxButton->isInteractable = isOpening && left > 0;
    // Then nothing is free. Lessons point at that button, too, but not then.
    const bool wasFull = std::exchange(isFull, isOpening && left <= 0);
    // Touched only on a change, so that a hint set by others is not overwritten every second.
    if (isFull != wasFull) openNewBoxButton->object().FindOrAdd<KeyHint>().isFirst = isFull;
}

// Must only be called while a bag waits. The cases are tried in order and follow the buttons: no
// current bag, one that is ready, one that can be shortened, and one that cannot.
std::string LootBoxPopup::Hint() const {
    const LootBoxManager::LootBox& waiting = *info().temporaryLootBox;
    const char* situation = !info().currentLootBox                      ? "Start"
                            : LootBoxManager::isCurrentBoxReadyToOpen() ? "Ready"
                            : info().GetDismantlesLeft() > 0            ? "Dismantle"
                                                                        : "Full";
    return Localisation::Text(std::string("Menus/Bags/Hint_") + situation,
                              {{"WAIT", Utils::TimeUtil::ToStringCountdownDays(waiting.openDuration)},
                               {"TIME", Utils::TimeUtil::ToStringCountdownDays(waiting.dismantleEffect)}});
}

void LootBoxPopup::MoveBag(LootBoxSlot& slot, const Vector2& shift, float scale, std::function<void()> then) {
    // Input stays off for as long as this is held.
    inputSwitch = Service<EventSystem>().SwitchOff();
    Rectangle& bag = *slot.bag;
    Animate(*this)
        .Unscaled()
        .Change(bag, &Rectangle::shift, shift, 0.8, Ease::CubicInOut)
        .With()
        .Scale(bag.object(), scale, 0.8, Ease::BackIn)
        .Call([this, then = std::move(then)] {
            // Let go before the action, because that may start an animation and take the switch
            // again, as ShowShorterTime does. Update is then left to that animation's end; calling
            // it here could close the popup too early.
            inputSwitch = nullptr;
            then();
            if (!inputSwitch) Update();
        });
}

void LootBoxPopup::OnClickBack() {
    // Going back is ignored while a bag still waits for a decision.
    if (!info().temporaryLootBox) Popup::OnClickBack();
}

// What the bag was good for is seen before the popup closes.
void LootBoxPopup::ShowShorterTime() {
    inputSwitch = Service<EventSystem>().SwitchOff();
    // Only the slots are renewed here. A full Update would close the popup at once if the current
    // bag is not complete.
    newBox->Show(info().temporaryLootBox);
    currentBox->Show(info().currentLootBox);
    Engine::Text& time = *currentBox->timerLabel;
    Animate(*this)
        .Unscaled()
        .Change(time, &Graphic::colour, {Style::ColourOf("ink"), Style::ColourOf("lagoon")}, 0.5)
        .With()
        .ShakeScale(time.object(), 0.3f, 0.5)
        .Wait(0.5)
        .Call([this] {
            inputSwitch = nullptr;
            // Closes the popup now, unless the dismantling has completed the current bag.
            Update();
        });
}

void LootBoxPopup::OnClickNewBoxInfo() {
    if (info().temporaryLootBox) LootBoxInfoPopup::Open()->Init(*info().temporaryLootBox, false);
}

void LootBoxPopup::OnClickCurrentBoxInfo() {
    if (info().currentLootBox) LootBoxInfoPopup::Open()->Init(*info().currentLootBox, false);
}

void LootBoxPopup::OnClickAssignNewBox() {
    MoveBag(*newBox, {600, 0}, 1, LootBoxManager::AssignTemporaryLootBox);
}

void LootBoxPopup::OnClickDismantleNewBox() {
    MoveBag(*newBox, {600, -280}, 0, [this] {
        LootBoxManager::DismantleTemporaryBox();
        // Asked after the dismantling, which shortens the current bag's time, and before the
        // Update that depends on it.
        hasCompletedBag = LootBoxManager::isCurrentBoxReadyToOpen();
        ShowShorterTime();
    });
}

void LootBoxPopup::OnClickDiscardNewBox() {
    Discard(*newBox, LootBoxManager::DiscardTemporaryLootBox);
}

void LootBoxPopup::OnClickDiscardCurrentBox() {
    Discard(*currentBox, LootBoxManager::DiscardCurrentLootBox);
}

void LootBoxPopup::Discard(LootBoxSlot& slot, std::function<void()> discard) {
    // The question names the bag by the label on its slot. Only a Yes shrinks the bag away and
    // then discards it; after another answer everything stays as it is.
    AlertPopup::ShowNonLocalized(AlertPopup::Type::Warning, Localisation::Text("Menus/Bags/DiscardTitle"),
                                 Localisation::Text("Menus/Bags/Discard", {{"NAME", slot.nameLabel->text}}))
        .Done(*this, [this, &slot, discard = std::move(discard)](AlertPopup::Button answer) {
            if (answer == AlertPopup::Button::Yes) MoveBag(slot, {0, 0}, 0, discard);
        });
}

void LootBoxPopup::OnClickOpenNewBox() {
    LootBoxRewardPopup::OpenBox(info().temporaryLootBox);
    // Shows what the opening has changed without waiting for the next second.
    Update();
}

void LootBoxPopup::OnClickOpenCurrentBox() {
    LootBoxRewardPopup::OpenBox(info().currentLootBox);
    Update();
}
