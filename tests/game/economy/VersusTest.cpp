/*
 * Checks the JSON that an update request writes for a challenge, first unfinished and then with a
 * time and distance.
 */
#include "engine/data/Json.h"
#include "game/backend/api/Versus.h"

#include <gtest/gtest.h>

using ZarvoNet::API::Qrux::Versus::UpdateChallenge;

TEST(Versus, ARunIsReportedAsItsChallengeHasIt) {
    Challenge challenge{.id = "c", .secondsUsed = 12.5f, .isCheating = true};
    UpdateChallenge::Request request;
    // Captures by reference, so the second call sees the changed challenge; an unset finishTime is
    // written as null.
    const auto sent = [&] {
        request.SetChallenge(challenge);
        return Engine::Json::Write(request, Engine::Json::Dialect::Wire);
    };
    EXPECT_EQ(sent(), R"({"uploaded":false,"challengeId":"c","time":null,"distance":0,"secondsUsed":12.5,)"
                      R"("isCheating":true})");
    challenge.finishTime = 61.25;
    challenge.distance = 840.5;
    EXPECT_EQ(sent(),
              R"({"uploaded":false,"challengeId":"c","time":61.25,"distance":840.5,"secondsUsed":12.5,)"
              R"("isCheating":true})");
}
