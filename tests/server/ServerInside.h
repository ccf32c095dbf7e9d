#pragma once

#include "engine/core/Application.h"
#include "engine/core/Random.h"
#include "engine/net/WebRequest.h"
#include "server/Operations.h"
#include "tests/TemporaryFolder.h"

#include <deque>

/// The real server inside the test, without a network between. It goes by the program's clock, so that a
/// match of minutes is over in a moment, and the way to it can be as bad as wanted: always the same for one
/// seed.
class ServerInside {
public:
    /// How many of all requests have each fate, as shares.
    struct Faults {
        double unreachable = 0;  ///< does not arrive, which the client hears
        double lost = 0;         ///< is answered, but nobody hears the answer
        double twice = 0;        ///< arrives twice
        double refused = 0;
        double broken = 0;        ///< the answer cannot be read
        double longestDelay = 0;  ///< seconds until the answer arrives
    };
    Faults faults;
    bool isDown = false;
    std::string excuse;  ///< which all requests get in place of an answer, if there is one

    /// Without a folder it begins with an empty database.
    explicit ServerInside(uint64_t seed = 1, std::filesystem::path folder = {});
    ~ServerInside();

    /// Runs frames of this length for a time.
    void Pass(double seconds, double frame = Engine::Clock::fixedStep);

private:
    const TemporaryFolder ownFolder;

public:
    BackEnd::Storage storage;
    BackEnd::Operations operations;

private:
    struct Answer {
        double arrival;  ///< on the program's clock
        Engine::Deferred<Engine::WebAnswer> deferred;
        std::optional<std::string> body;  ///< none when there is no connection
    };

    Engine::Promise<Engine::WebAnswer> Receive(const Engine::WebRequest& request);
    void Deliver();

    Engine::Random random;
    std::deque<Answer> answers;
};
