#pragma once

#include "engine/core/Promise.h"
#include "game/services/Analytics.h"
#include "game/versus/VersusLoadingScreen.h"
#include "game/versus/VersusMode.h"

#include <functional>
#include <string>
#include <vector>

/// Takes the player from a menu into a versus race: the one that he is in, the tutorial, or else a new one
/// against whom the server finds. It covers the screen meanwhile, and removes itself in the end.
///
/// There is one way out of it, whatever happens: a race, or the menus as they were.
class VersusMatchmaker : public Engine::Component {
public:
    std::function<void()> onCancel;  ///< it has ended without a race

    static VersusMatchmaker& Matchmake();
    /// The player does not want to wait any more.
    void Cancel();

    /// Asks for the ids of the levels in a pack. Rejected with a text when there are none.
    static Engine::Promise<std::vector<std::string>> FetchLevelPack(Engine::Component& listener,
                                                                    std::string levelPackName);

    void OnQuit() override;

private:
    using Mode = Engine::Ref<VersusMode>;

    Engine::Promise<> Run();
    Engine::Promise<> EnterRace();
    Engine::Promise<> StartLesson();
    Engine::Promise<> Resume();
    Engine::Promise<> StartNewRace();
    /// False when the opponent has gone away again.
    Engine::Promise<bool> StartAgainstPlayer(std::string userId, std::string levelId);
    Engine::Promise<> StartAgainstBot();
    /// Asks until there is an answer. When it is no again and again, or there is none for long, that is a
    /// failure.
    template <class Operation>
    Engine::Promise<typename Operation::Response> Insist(typename Operation::Request request);

    Engine::Promise<> FindOpponentName(std::string userId);
    void ShowOpponent();
    void AllowToCancel(bool isAllowed);
    Engine::Routine AllowToCancelLater();
    Engine::Promise<Mode> LoadRace(std::string levelId, bool isLesson);
    Analytics::VersusSearch DescribeSearch(int trophyDifference) const;
    void End(bool hasRace);

    VersusMode::Opponent opponent;
    Engine::Ref<VersusMode> mode;  ///< that is being loaded
    bool isSearching = false;      ///< the server looks for an opponent
    int numRequests = 0;
    int64_t searchBegan = 0;  ///< on the server's clock, in milliseconds
    double began = 0;         ///< on Clock::unscaledTime
};

/// The player has begun to search for an opponent.
struct VersusSearchNews {};
