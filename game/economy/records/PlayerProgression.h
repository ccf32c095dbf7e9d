#pragma once

#include "engine/core/Event.h"
#include "engine/core/Promise.h"
#include "game/backend/IUserData.h"

#include <cstdint>

namespace ZarvoNet::Qrux::UserData {

/// The player's level, and the experience that he has gained since he reached it.
struct PlayerProgression : IPublicUserData {
    static constexpr int maxLevel = 99;

    struct ProgressionResult {
        int levelBefore = 0;
        int levelAfter = 0;
        int64_t levelXpBefore = 0;
        int64_t levelXpAfter = 0;
        int levelsGained = 0;
        int64_t xpGained = 0;  ///< what the last level did not need is lost

        bool didLevelUp() const { return levelsGained > 0; }
    };

    int level = 1;
    int64_t currentXp = 0;

    int64_t xpForNextLevel() const { return CalculateMaxXpForLevel(level); }
    int64_t xpLeftForNextLevel() const { return xpForNextLevel() - currentXp; }
    float levelProgress() const { return ShareOfLevel(currentXp, level); }

    /// No level lies beyond the last one, whatever a file or the server says.
    void OnLoad() override;
    /// The later one counts. The wallet adds up the experience of all devices, and sets the level by it.
    static constexpr bool changesAsOne = true;
    void Join(const PlayerProgression&, const PlayerProgression&) {}

    /// The caller saves the record.
    ProgressionResult AddXp(int64_t xp);
    /// All experience that has led to here.
    int64_t totalXp() const;
    /// Sets the level that so much experience leads to. False when it is this one. The caller saves the
    /// record.
    bool SetTotalXp(int64_t xp);
    /// Hears of all experience that the player gains.
    static Engine::Event<const ProgressionResult&>& onProgress();

    /// Reads how much experience each level takes. Everything below needs it.
    static Engine::Promise<> LoadPlayerExperienceProgression(Engine::Component& listener);
    /// What it takes to leave a level.
    static int64_t CalculateMaxXpForLevel(int level);
    /// How much of a level some experience is, from 0 to 1.
    static float ShareOfLevel(int64_t xp, int level);
    /// The amount that rewards measure experience by.
    static int GetExperienceTargetForLevel(int level);

    ENGINE_DESCRIBE(PlayerProgression, (IPublicUserData), level, currentXp)
};

}  // namespace ZarvoNet::Qrux::UserData
