#pragma once

#include "engine/core/Component.h"
#include "engine/core/Promise.h"

/// Looks after the player's account where the server is another one, or not what it was. One that does not
/// know him, such as that of a friend, offers him a new account, to which he brings all that he has. One that
/// has gone back to an earlier day gets again what it has lost.
class AccountCare : public Engine::Component {
public:
    /// The server at hand may know nothing of what the player has done lately: it hears all with the next
    /// uploads.
    static void TellAllAgain();

    void OnCreate() override;
    void OnFrame() override;

private:
    Engine::Promise<> OfferNewAccount();
    void SignInAnew();

    bool isRefused = false;
    double nextOffer = 0;  ///< on Clock::realTime
};
