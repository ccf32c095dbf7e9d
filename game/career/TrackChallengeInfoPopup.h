#pragma once

#include "engine/core/Promise.h"
#include "engine/ui/Control.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Plate.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Slab.h"
#include "engine/ui/Text.h"
#include "game/backend/LeaderboardScore.h"
#include "game/career/TrackChallengeInfo.h"
#include "game/economy/Reward.h"
#include "game/levels/LevelMeta.h"
#include "game/menus/Popup.h"
#include "game/showroom/ThingPicture.h"

/// What a track of the career asks and pays, and who is the fastest in the world on it. Arrows lead to the
/// neighbours that are open.
class TrackChallengeInfoPopup : public Popup<TrackChallengeInfoPopup> {
public:
    Engine::Ref<Engine::Plate> namePlate;
    Engine::Ref<Engine::Picture> sign;  ///< a flag, or the boss's
    Engine::Ref<Engine::Text> title;
    Engine::Ref<Engine::Rectangle> content;  ///< everything that changes with the track
    std::vector<Engine::Ref<TrackChallengeInfo>> challengeInfos;
    Engine::Ref<ThingPicture> part;                       ///< the one that the first place pays
    Engine::Ref<Engine::Rectangle> winner;                ///< the plate of the first place
    Engine::Ref<Engine::Rectangle> firstPlace;            ///< what is written beside the part
    std::vector<Engine::Ref<Engine::Text>> firstRewards;  ///< one below the other
    /// Of the second and the third place, on their plates; a boss pays the winner alone.
    std::vector<Engine::Ref<Engine::Text>> otherRewards;
    std::vector<Engine::Ref<Engine::SceneObject>> paid;  ///< take the place of a prize that he has won
    Engine::Ref<Engine::Slab> worldLeader;               ///< hidden until he is known
    Engine::Ref<Engine::Text> leaderName, leaderTime;
    Engine::Ref<Engine::Button> previousButton, nextButton, playTrackButton;

    /// Shows a track. When it cannot be loaded the player is told, and the popup closes.
    void Init(int zone, int track);

    void OnClickNextTrack() { SlideTo(trackNumber + 1); }
    void OnClickPreviousTrack() { SlideTo(trackNumber - 1); }
    void OnClickStartRace();
    /// The player can watch the leader's run, or race against it.
    void OnClickWorldLeader();

    ENGINE_DESCRIBE(TrackChallengeInfoPopup, (Popup), namePlate, sign, title, content, challengeInfos, part,
                    winner, firstPlace, firstRewards, otherRewards, paid, worldLeader, leaderName, leaderTime,
                    previousButton, nextButton, playTrackButton, OnClickNextTrack, OnClickPreviousTrack,
                    OnClickStartRace, OnClickWorldLeader)

private:
    bool IsOpen(int track) const;
    /// Rejected when the track is not there.
    Engine::Promise<> ShowTrack(int track);
    void SlideTo(int track);
    Engine::Routine Slide(int track);

    void ShowChallenges() const;
    void ShowPrizes() const;
    void ShowFirstPlace(const Reward& reward) const;
    void LoadLeader(const std::string& trackId);
    void ShowLeader(const ZarvoNet::LeaderboardScore& score);
    void PlayLeaderboard(bool isWatching);

    ZarvoNet::LeaderboardScore leader;
    int zoneNumber = 1;
    int trackNumber = 1;
    bool isSliding = false;
};
