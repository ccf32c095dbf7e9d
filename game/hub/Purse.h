#pragma once

#include "engine/ui/Text.h"

/// How much the player owns of a currency, counted up to when it changes. It leads to what brings more.
class Purse : public Engine::Component {
public:
    Engine::Ref<Engine::Text> amountLabel;
    bool isHard = false;  ///< the currency

    void OnShow() override;
    void OnLateFrame() override;
    void OnClick();

    ENGINE_DESCRIBE(Purse, (Engine::Component), amountLabel, isHard, OnClick)

private:
    void FollowBalance();

    bool isNew = true;  ///< on the screen
    int64_t balance = 0;
    double rest = 0;    ///< what is shown is that much less than the balance
    double change = 0;  ///< of the rest, in a second
};
