#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Template.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Plate.h"
#include "engine/ui/Text.h"
#include "game/economy/StoreManager.h"

/// One row of a StatComparison.
class StatComparisonStat : public Engine::Component {
public:
    Engine::Ref<Engine::Picture> icon;
    Engine::Ref<Engine::Text> statName, statCurrent, statDiff;  ///< the first two may be missing
    Engine::Ref<Engine::Plate> diffBackground;

    /// Shows no difference when the part is the one that it is compared with.
    void Init(const StoreManager::StatComparison& stat, bool showsDifference);

    ENGINE_DESCRIBE(StatComparisonStat, (Engine::Component), icon, statName, statCurrent, statDiff,
                    diffBackground)
};

/// What parts would change on the player's bike: a row for each stat, below its object.
class StatComparison : public Engine::Component {
public:
    using Stats = std::vector<StoreManager::StatComparison>;

    std::shared_ptr<Engine::Template> row;

    void Init(const Stats& comparison, bool showsDifferences = true);
    /// Compares items with what is on the bike. Items that are no parts count for nothing.
    void Init(const std::vector<std::string>& items);

    /// Each stat once, with all that parts add to it.
    static Stats Sum(const std::vector<Stats>& comparisons);

    ENGINE_DESCRIBE(StatComparison, (Engine::Component), row)
};
