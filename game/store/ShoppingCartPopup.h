#pragma once

#include "engine/ui/LocalisedText.h"
#include "game/economy/Price.h"
#include "game/menus/Popup.h"

#include <functional>

/// Asks whether the player wants to buy several things at once. What he answers decides whether it closes.
class ShoppingCartPopup : public Popup<ShoppingCartPopup> {
public:
    Engine::Ref<Engine::LocalisedText> messageLocalize;

    void Init(int numItems, const Price& price, std::function<void()> buy, std::function<void()> no,
              std::function<void()> cancel);

    void OnClickBuy() { onClickBuy(); }
    void OnClickNo() { onClickNo(); }
    void OnClickCancel() { onClickCancel(); }

    ENGINE_DESCRIBE(ShoppingCartPopup, (Popup), messageLocalize, OnClickBuy, OnClickNo, OnClickCancel)

private:
    std::function<void()> onClickBuy, onClickNo, onClickCancel;
};
