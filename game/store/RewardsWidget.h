#pragma once

#include "engine/ui/Text.h"
#include "game/showroom/ThingPicture.h"
#include "game/store/OfferContents.h"

#include <functional>

/// Shows what a reward holds, one thing after the other: a tap leads to the next.
class RewardsWidget : public Engine::Component {
public:
    enum class ThroughMode {
        Cycle,   ///< behind the last thing comes the first
        Through  ///< a tap on the last one ends it
    };

    Engine::Ref<ThingPicture> picture;
    Engine::Ref<Engine::Text> itemNameText, pageCountText;  ///< either may be missing

    void Initialize(const Reward& reward, ThroughMode mode = ThroughMode::Cycle);
    /// Shows what an offer holds, or in its place the pictures that its table names.
    void Initialize(const OfferContents& contents, const std::string& background, const std::string& overlay);
    void OnThrough(std::function<void()> action) { onTappedThrough = std::move(action); }
    void OnTapped();

    ENGINE_DESCRIBE(RewardsWidget, (Engine::Component), picture, itemNameText, pageCountText, OnTapped)

private:
    void UpdateWidget();

    std::vector<Thing> rewardItems;
    size_t showedItemIndex = 0;
    ThroughMode throughMode{};
    std::function<void()> onTappedThrough;
};
