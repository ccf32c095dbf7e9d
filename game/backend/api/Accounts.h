#pragma once

#include "game/backend/Servlet.h"
#include "game/backend/User.h"

#include <optional>

/// Operations for accounts, and those that belong to no game in particular.
namespace ZarvoNet::API {

/// The answer to every login.
struct LoginResponse : ResponseBase {
    std::string userId;
    std::string password;  ///< issued by the server; every request of the account carries it
    std::string name;      ///< what the player is called where the identity comes from
    std::string username;  ///< empty until UpdateUser has set one
    Authentication authentication{};

    ENGINE_DESCRIBE(LoginResponse, (ResponseBase), userId, password, name, username, authentication)
};

/// Makes a new account at every call.
struct LoginGuest : Servlet<LoginGuest> {
    static constexpr std::string_view servletPath = "login/guest";
    struct Request {
        std::string timeZone;  ///< "GMT+2", as in every login

        ENGINE_DESCRIBE(Request, (), timeZone)
    };
    using Response = LoginResponse;
};

struct LoginGooglePlay : Servlet<LoginGooglePlay> {
    static constexpr std::string_view servletPath = "login/googleplay";
    struct Request {
        std::string playerId;
        std::string name;
        std::string timeZone;

        ENGINE_DESCRIBE(Request, (), playerId, name, timeZone)
    };
    using Response = LoginResponse;
};

struct LoginGameCenter : Servlet<LoginGameCenter> {
    static constexpr std::string_view servletPath = "login/gamecenter";
    using Request = LoginGooglePlay::Request;
    using Response = LoginResponse;
};

struct LoginFacebook : Servlet<LoginFacebook> {
    static constexpr std::string_view servletPath = "login/facebook";
    struct Request {
        std::string accessToken;
        std::string tokenForBusiness;
        std::optional<std::string> facebookId;
        std::string appFacebookId;  ///< tells one player from another
        std::string facebookApi;    ///< version of the login kit
        std::string timeZone;

        ENGINE_DESCRIBE(Request, (), accessToken, tokenForBusiness, facebookId, appFacebookId, facebookApi,
                        timeZone)
    };
    using Response = LoginResponse;
};

struct LoginApple : Servlet<LoginApple> {
    static constexpr std::string_view servletPath = "login/apple";
    struct Request {
        std::string appleId;
        std::string email;
        std::string timeZone;

        ENGINE_DESCRIBE(Request, (), appleId, email, timeZone)
    };
    using Response = LoginResponse;
};

/// Asks which account an identity from outside belongs to.
struct IsConnected : Servlet<IsConnected> {
    static constexpr std::string_view servletPath = "isconnected";
    /// An identity: only what the player is known by is set.
    struct Request {
        std::optional<std::string> facebookId;
        std::optional<std::string> appFacebookId;
        std::optional<std::string> facebookAccessToken;
        std::optional<std::string> twitterId;
        std::optional<std::string> email;
        std::optional<std::string> googlePlayId;
        std::optional<std::string> gameCenterId;
        std::optional<std::string> gameCircleId;
        std::optional<std::string> steamId;
        std::optional<std::string> appleId;

        ENGINE_DESCRIBE(Request, (), facebookId, appFacebookId, facebookAccessToken, twitterId, email,
                        googlePlayId, gameCenterId, gameCircleId, steamId, appleId)
    };
    /// Both are empty when there is no account, or one that has no name yet.
    struct Response : ResponseBase {
        std::string userId;
        std::string userName;

        ENGINE_DESCRIBE(Response, (ResponseBase), userId, userName)
    };
};

struct IsUsernameAvailable : Servlet<IsUsernameAvailable> {
    static constexpr std::string_view servletPath = "isusernameavailable";
    struct Request {
        std::string username;
        std::optional<IsConnected::Request> loginMethod;  ///< may keep the name that it has; none for guests

        ENGINE_DESCRIBE(Request, (), username, loginMethod)
    };
    struct Response : ResponseBase {
        bool available = false;

        ENGINE_DESCRIBE(Response, (ResponseBase), available)
    };
};

/// Names the account.
struct UpdateUser : Servlet<UpdateUser> {
    static constexpr std::string_view servletPath = "updateuser";
    struct Request {
        std::string username;

        ENGINE_DESCRIBE(Request, (), username)
    };
};

/// Proposes a name that is free.
struct GetUsernameSuggestion : Servlet<GetUsernameSuggestion> {
    static constexpr std::string_view servletPath = "getusernamesuggestion";
    struct Response : ResponseBase {
        std::string username;

        ENGINE_DESCRIBE(Response, (ResponseBase), username)
    };
};

/// Tells where the player is; both may be empty.
struct GetCountryCode : Servlet<GetCountryCode> {
    static constexpr std::string_view servletPath = "getcountrycode";
    struct Response : ResponseBase {
        std::string publicIpAddress;
        std::string countryCode;  ///< two letters

        ENGINE_DESCRIBE(Response, (ResponseBase), publicIpAddress, countryCode)
    };
};

/// Sets the game's clock, as every answer does.
struct GetServerTime : Servlet<GetServerTime> {
    static constexpr std::string_view servletPath = "getservertime";
};

/// Downloads a stored run.
struct GetBlob : DownloadServlet<GetBlob> {
    static constexpr std::string_view servletPath = "getblob";
    struct Request {
        std::string blobKey;

        ENGINE_DESCRIBE(Request, (), blobKey)
    };
};

/// Tells where a player's picture lies.
struct GetAvatar : Servlet<GetAvatar> {
    static constexpr std::string_view servletPath = "getuseravatar";
    struct Request {
        std::string userId;

        ENGINE_DESCRIBE(Request, (), userId)
    };
    struct Response : ResponseBase {
        bool hasChosenAvatar = false;
        std::string imageUrl;  ///< empty when there is none

        ENGINE_DESCRIBE(Response, (ResponseBase), hasChosenAvatar, imageUrl)
    };
};

/// Stores the player's picture, a PNG file.
struct UploadAvatar : UploadServlet<UploadAvatar> {
    static constexpr std::string_view servletPath = "uploaduseravatar";
    static constexpr std::array<std::string_view, 1> requiredFiles{"blob"};
};

/// Removes the player's picture, with one request.
struct ClearAvatar : Servlet<ClearAvatar> {
    static constexpr std::string_view servletPath = UploadAvatar::servletPath;
    struct Request : UploadRequest {
        bool clearAvatar = true;

        ENGINE_DESCRIBE(Request, (UploadRequest), clearAvatar)
    };
    using Response = UploadResponse;
};

namespace Qrux {

/// What everybody may know of a player.
struct GetUser : Servlet<GetUser> {
    static constexpr std::string_view servletPath = "qrux/getuser";
    struct Request {
        std::string userId;

        ENGINE_DESCRIBE(Request, (), userId)
    };
    struct Response : ResponseBase {
        User user;

        ENGINE_DESCRIBE(Response, (ResponseBase), user)
    };
};

}  // namespace Qrux
}  // namespace ZarvoNet::API
