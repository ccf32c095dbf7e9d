#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/data/Template.h"
#include "engine/ui/Text.h"
#include "game/career/CareerMode.h"

class TrackChallenge;

/// The last page after a race of the career: the board of times, the track's challenges and what it paid.
class EndRaceResultPage : public Engine::Component {
public:
    Engine::Ref<Engine::Text> title, trackName;
    Engine::Ref<Engine::SceneObject> medals;         ///< one child for each place on the podium
    Engine::Ref<Engine::SceneObject> scores;         ///< the board
    Engine::Ref<Engine::SceneObject> challengeRows;  ///< one below the other
    Engine::Ref<Engine::SceneObject> rewards;        ///< side by side
    std::shared_ptr<Engine::Template> row, ownRow;   ///< of the board
    std::shared_ptr<Engine::Template> challengeRow, rewardTile;

    void Initialize(const CareerMode& mode, const UserTrackResult& results, int placement,
                    const CareerMode::Payment& payment, const std::vector<const TrackChallenge*>& completed);

    void OnShow() override;

    ENGINE_DESCRIBE(EndRaceResultPage, (Engine::Component), title, trackName, medals, scores, challengeRows,
                    rewards, row, ownRow, challengeRow, rewardTile)

private:
    void FillBoard(const UserTrackResult& results) const;
    void FillChallenges(const CareerMode& mode, const std::vector<const TrackChallenge*>& completed) const;
    void FillRewards(const CareerMode::Payment& payment, bool isLeftFree) const;
};
