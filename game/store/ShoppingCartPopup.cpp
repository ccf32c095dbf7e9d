/*
 * Puts number and price into the question and keeps one action for each answer; Init has to set
 * them before a button is pressed.
 */
#include "game/store/ShoppingCartPopup.h"

#include "engine/data/Type.h"

#include <utility>

ENGINE_TYPE(ShoppingCartPopup)

void ShoppingCartPopup::Init(int numItems, const Price& price, std::function<void()> buy,
                             std::function<void()> no, std::function<void()> cancel) {
    onClickBuy = std::move(buy);
    onClickNo = std::move(no);
    onClickCancel = std::move(cancel);
    messageLocalize->SetParameter("ITEMS", std::to_string(numItems));
    messageLocalize->SetParameter("PRICE", price.ToStringWithSprites());
}
