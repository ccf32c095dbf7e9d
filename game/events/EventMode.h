#pragma once

#include "game/backend/RaceEvent.h"
#include "game/backend/User.h"
#include "game/backend/UserNation.h"
#include "game/events/EventRanks.h"
#include "game/levels/LevelManager.h"
#include "game/play/ChallengeClock.h"
#include "game/play/PlayMode.h"

class EventEndRaceMenu;

/// A race on a track of an event, against one recorded run. Entering uses up a session, which is a stretch of
/// time: it begins with the first start, and until it is over the player may try as often as he can. In a jam
/// nobody counts sessions or time.
class EventMode : public PlayMode {
public:
    /// Whose run the player races against; no run when there is nobody faster and he has none himself.
    struct Opponent {
        User user;
        std::shared_ptr<Replay> replay;
        const ZarvoNet::Qrux::UserNation* nation = nullptr;

        /// The player's own run is called his ghost, so that he does not read his name twice.
        std::string name() const;
        std::optional<float> time() const;
    };

    /// What the player has chosen in the menus of the event.
    struct Entry {
        std::shared_ptr<RaceEvent> raceEvent;  ///< shared with the menus, which see his sessions go
        size_t trackIndex = 0;
        LevelManager::Meta levelMeta;
        std::optional<float> yourBestTime;
        EventRanks ranks;
        std::string opponentUserId;  ///< empty for who is next before him

        std::string boardId() const { return raceEvent->GetTrackBoardId(trackIndex); }
    };

    /// Leads from the menus into the race. A session is used up when all else is there.
    static void StartRace(const Entry& entry);

    Entry entry;
    Opponent opponent;

    // Seconds, or none.
    std::optional<float> yourLatestTime;
    std::optional<float> yourBestTimeThisSession;
    std::optional<float> yourHighscoreTime;  ///< of all his devices, as far as this one knows

    const RaceEvent& raceEvent() const { return *entry.raceEvent; }
    /// Seconds of the session. In a jam there is always one.
    float timeLeft() const;
    bool hasTimedOut() const { return timeLeft() <= 0; }
    /// The next start begins another session.
    void NewRaceSession();

    std::string raceId() const override;
    bool showPlayerNames() const override { return true; }
    /// Whoever leaves before his time is over loses the rest of it.
    std::string menuTerm() const override {
        return raceEvent().isJamEvent() ? "Menus/Events/Title" : "Menus/Events/EndSession";
    }
    bool canRestart() const override { return !hasTimedOut(); }
    bool canRestartAfterFinishLine() const override { return false; }
    std::optional<float> challengeTimeLeft() const override;

    void AddRacers() override;
    void OnReady() override;
    void OnStartRace() override;
    void OnRaceFrame() override;
    void OnRestart(float distanceTraveled) override;
    void BookFinish() override;
    void StoreRun() override;
    Engine::Routine DelayedFinishRace() override;
    /// Asks first as long as there is time left.
    void ExitToMenu() override;

    ENGINE_DESCRIBE(EventMode, (Engine::Component))

private:
    Engine::Promise<> Load();
    Engine::Promise<> UseSession();
    Engine::Promise<Opponent> FindOpponent();
    Engine::Promise<Opponent> DownloadOpponent(std::string userId);
    template <class T>
    void CheckConnection(const Engine::Promise<T>& request) const;
    Engine::Routine WaitForCover();
    void EndEvent();
    void Leave();
    void DoExitToMenu();
    static void ShowFinalResults(const Entry& entry);

    ChallengeClock session;
    int numberOfRestartsThisSession = 0;
    bool hasToldEnd = false;  ///< that the event is over
    Engine::Ref<EventEndRaceMenu> endRaceMenu;
};
