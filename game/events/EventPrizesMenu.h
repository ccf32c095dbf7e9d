#pragma once

#include "engine/ui/LocalisedText.h"
#include "engine/ui/Text.h"
#include "game/backend/RaceEvent.h"
#include "game/menus/Menu.h"
#include "game/menus/boards/BoardList.h"

/// What the places of a race event win. When it is over the player takes what his place has won.
class EventPrizesMenu : public Menu<EventPrizesMenu> {
public:
    Engine::Ref<BoardList> list;
    Engine::Ref<Engine::Text> eventTitleLabel, playerRankLabel;
    Engine::Ref<Engine::SceneObject> rankNode;       ///< only for who has a place
    Engine::Ref<Engine::LocalisedText> noRankLabel;  ///< tells the others why, and how to get one
    Engine::Ref<Engine::SceneObject> claimPrizesNode;
    Engine::Ref<Engine::SceneObject> livePicture, pastPicture;  ///< one of them shows

    Engine::Ref<Engine::SceneObject> debugNode;  ///< what developers can do, with --debug

    void Init(std::shared_ptr<const RaceEvent> event);

    std::string localizedTitle() const override;
    void OnClickRetry() { DownloadRank(); }
    /// Asks the server first whether he has them already, perhaps on another device.
    void OnClickClaim();

    // --- For developers, without a word to the server first

    void DebugOnChangeRank(const std::string& rank);
    void DebugOnClickClaim();
    void DebugOnClickForgetClaimedStatus();
    void DebugOnClickSaveEventUserData();

    ENGINE_DESCRIBE(EventPrizesMenu, (Menu), list, eventTitleLabel, playerRankLabel, rankNode, noRankLabel,
                    claimPrizesNode, livePicture, pastPicture, debugNode, OnClickRetry, OnClickClaim,
                    DebugOnChangeRank, DebugOnClickClaim, DebugOnClickForgetClaimedStatus,
                    DebugOnClickSaveEventUserData)

private:
    void DownloadRank();
    void OnRankUpdated(int64_t rank);
    /// Takes over what the server knows of earlier claims. False when it says that there is nothing to do.
    static bool MergeClaims(const std::string& json);

    std::shared_ptr<const RaceEvent> raceEvent;
    int64_t playerRank = 0;  ///< from 1; 0 for no place
    bool isClaimingPrize = false;
};
