#pragma once

#include "game/backend/api/Accounts.h"
#include "game/backend/api/Highscores.h"
#include "game/backend/api/Versus.h"

/// Operations that the game itself never sends: the server answers them for tools, and for other clients.
namespace ZarvoNet::API {

struct LoginTwitter : Servlet<LoginTwitter> {
    static constexpr std::string_view servletPath = "login/twitter";
    struct Request {
        std::string accessToken;
        std::string accessTokenSecret;
        std::string twitterId;
        std::string timeZone;

        ENGINE_DESCRIBE(Request, (), accessToken, accessTokenSecret, twitterId, timeZone)
    };
    using Response = LoginResponse;
};

namespace Qrux {

/// Empties the player's wallet, also on his devices. He begins anew with what everybody gets.
struct DeleteWallet : Servlet<DeleteWallet> {
    static constexpr std::string_view servletPath = "qrux/deletewallet";
};

/// Deletes all that the player has done in the game, his tracks too, also on his devices. The account stays,
/// with its name and picture.
struct DeleteAllGameData : Servlet<DeleteAllGameData> {
    static constexpr std::string_view servletPath = "qrux/deleteallgamedata";
};

/// When a bike, a whole set of parts, can first be had.
struct BikeUnlockDate {
    std::string id;
    int bikeTier = 0;
    int bikeNumberInTier = 0;  ///< from 1
    int64_t unlockDate = 0;    ///< in milliseconds since 1970 UTC; 0 for one that was always there

    ENGINE_DESCRIBE(BikeUnlockDate, (), id, bikeTier, bikeNumberInTier, unlockDate)
};

struct GetBikeUnlockDates : Servlet<GetBikeUnlockDates> {
    static constexpr std::string_view servletPath = "qrux/getbikeunlockdates";
    struct Response : ResponseBase {
        std::vector<BikeUnlockDate> bikeUnlockDates;

        ENGINE_DESCRIBE(Response, (ResponseBase), bikeUnlockDates)
    };
};

/// Gives the board of those whom the player follows, and of himself.
struct GetFollowingLeaderboard : Servlet<GetFollowingLeaderboard> {
    static constexpr std::string_view servletPath = "qrux/getfollowingleaderboard";
    using Request = GetLeaderboard::Request;
    using Response = GetLeaderboard::Response;
};

/// For moderators: adds trophies to their own, or takes some away.
struct AddTrophies : Servlet<AddTrophies> {
    static constexpr std::string_view servletPath = "qrux/versus/addtrophies";
    struct Request {
        int trophyAmount = 0;

        ENGINE_DESCRIBE(Request, (), trophyAmount)
    };
    struct Response : ResponseBase {
        std::string message;

        ENGINE_DESCRIBE(Response, (ResponseBase), message)
    };
};

namespace Versus {

/// Gives the player's sides of his latest matches.
struct GetChallenges : Servlet<GetChallenges> {
    static constexpr std::string_view servletPath = "qrux/versus/getchallenges";
    struct Request {
        std::vector<int> slots;  ///< which of them: 0 for the newest match, 1 for the one before

        ENGINE_DESCRIBE(Request, (), slots)
    };
    struct Response : ResponseBase {
        std::vector<Challenge> challenges;

        ENGINE_DESCRIBE(Response, (ResponseBase), challenges)
    };
};

}  // namespace Versus
}  // namespace Qrux
}  // namespace ZarvoNet::API
