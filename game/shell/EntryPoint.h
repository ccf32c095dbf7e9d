#pragma once

#include "engine/core/Promise.h"

#include <functional>
#include <string>

/// Brings the program from its first frame to where the player can begin: it loads what everything else
/// relies on, and opens the first screen.
class EntryPoint : public Engine::Component {
public:
    bool opensMenus = true;       ///< else a race or a scene follows, and nobody is asked anything
    bool showLoginPopup = false;  ///< the player is asked to sign in first
    std::string notice;  ///< a term of the game's texts that the player has to know of; none if empty

    /// Resolved when there is all that races and scenes need, also what the player wears and rides.
    Engine::Promise<> loading() const { return loaded.promise(); }

    void OnFirstFrame() override;

private:
    Engine::Promise<> Start();
    Engine::Promise<> AcceptTerms();
    /// Does a part of the start. What fails is told to the player, who can try again; the term of a text
    /// says how to go on. Without menus it is a failure of the whole. Each end is reported by its name.
    Engine::Promise<> Insist(std::function<Engine::Promise<>()> part, std::string advice, std::string success,
                             std::string failure);
    Engine::Promise<> LoadCredentials();
    Engine::Promise<> InitializeGame();
    void FollowServer();
    void ShowLogin();
    void OpenMainMenu();
    /// Resolves when the player has read it.
    Engine::Promise<> Tell(std::string text, const std::string& button);

    Engine::Deferred<> loaded;
};
