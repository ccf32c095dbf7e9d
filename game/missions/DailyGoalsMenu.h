#pragma once

#include "game/menus/Menu.h"
#include "game/missions/DailyGoalEntry.h"

#include <vector>

/// The player's goals for today, each with what it pays and the way to where it can be reached.
class DailyGoalsMenu : public Menu<DailyGoalsMenu> {
public:
    std::shared_ptr<Engine::Template> dailyGoalTemplate;  ///< of a row
    Engine::Ref<Engine::SceneObject> goalListRoot;
    Engine::Ref<Engine::SceneObject> nothingYet;  ///< until the server has told which day it is
    Engine::Ref<Engine::Text> subtitleText;       ///< when new goals come

    void Init();
    /// Brings goals and rows up to date.
    void UpdateContent();

    std::string localizedTitle() const override;
    /// The first entry of which something holds; none without one.
    DailyGoalEntry* Find(const std::function<bool(const DailyGoalEntry&)>& condition) const;

    void BeforeEnter() override;
    void BeforeLeave() override;
    void OnFrame() override;
    void OnClickTryAgain();

    ENGINE_DESCRIBE(DailyGoalsMenu, (Menu), dailyGoalTemplate, goalListRoot, nothingYet, subtitleText,
                    OnClickTryAgain)

private:
    void UpdateSubtitle();
    void MakeRows();

    std::vector<Engine::Ref<DailyGoalEntry>> dailyGoalWidgets;
    Engine::DateTime resetDate;  ///< UTC
    double nextUpdate = 0;       ///< on Clock::unscaledTime
};
