#pragma once

#include "game/menus/Popup.h"
#include "game/store/LootBoxSlot.h"

#include <functional>
#include <memory>
#include <string>

/// Where the player decides what to do with a new gear bag. It stays until he has, or until the bag has
/// waited for too long. When the new bag's time completes the other one, he can open that here.
class LootBoxPopup : public Popup<LootBoxPopup> {
public:
    Engine::Ref<LootBoxSlot> newBox, currentBox;
    Engine::Ref<Engine::Text> softLabel, hardLabel, dismantleLabel, dismantlesLeftLabel;
    Engine::Ref<Engine::Text> hintLabel;  ///< what the ways cost and bring
    Engine::Ref<Engine::Text> waitLabel;  ///< how long the new bag still waits
    Engine::Ref<Engine::Button> assignNewBoxButton, dismantleNewBoxButton, openNewBoxButton;
    Engine::Ref<Engine::SceneObject> closeButton;  ///< once there is nothing left to decide

    /// Until the new bag is gone. They only pass while the player can decide, and begin anew with the next
    /// bag.
    double secondsToDecide = 0;

    /// Shows the bag that waits for a decision.
    void Init();
    /// Gives the player a new one before.
    void Init(const LootBoxManager::LootBox& newLootBox);

    void OnClickNewBoxInfo();
    void OnClickCurrentBoxInfo();
    void OnClickAssignNewBox();
    void OnClickDismantleNewBox();
    void OnClickOpenNewBox();
    void OnClickOpenCurrentBox();
    void OnClickDiscardNewBox();
    void OnClickDiscardCurrentBox();
    void OnClickBack() override;
    void OnFrame() override;

    ENGINE_DESCRIBE(LootBoxPopup, (Popup), newBox, currentBox, softLabel, hardLabel, dismantleLabel,
                    dismantlesLeftLabel, hintLabel, waitLabel, assignNewBoxButton, dismantleNewBoxButton,
                    openNewBoxButton, closeButton, OnClickNewBoxInfo, OnClickCurrentBoxInfo,
                    OnClickAssignNewBox, OnClickDismantleNewBox, OnClickOpenNewBox, OnClickOpenCurrentBox,
                    OnClickDiscardNewBox, OnClickDiscardCurrentBox)

private:
    void Update();
    std::string Hint() const;
    /// Moves a bag and does something when it has arrived; nothing else happens meanwhile.
    void MoveBag(LootBoxSlot& slot, const Engine::Vector2& shift, float scale, std::function<void()> then);
    /// Throws a bag away once the player has said that he means it.
    void Discard(LootBoxSlot& slot, std::function<void()> discard);
    void ShowShorterTime();

    std::shared_ptr<const void> inputSwitch;  ///< while bags move
    bool isFull = false;                      ///< the new bag can neither start nor help the other one
    bool hasCompletedBag = false;             ///< the one that was on its way, by dismantling the new one
    std::string waitingBag;                   ///< the id of the one that the seconds are for
    double nextUpdate = 0;
};
