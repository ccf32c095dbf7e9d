#pragma once

#include "engine/data/OrderedMap.h"
#include "game/backend/Servlet.h"

#include <optional>

/// Operations for a player's records and wallet. All times are milliseconds since 1970 UTC.
namespace ZarvoNet::API::Qrux {

/// Stores fields of the player's records. One that the server has a newer value of stays as it is.
struct SetUserData : Servlet<SetUserData> {
    static constexpr std::string_view servletPath = "qrux/setuserdata";
    struct Field {
        std::string id;         ///< record, "+" and field
        std::string value;      ///< as JSON
        bool isPublic = false;  ///< other players may read it
        int64_t timestamp = 0;  ///< when the player changed it

        ENGINE_DESCRIBE(Field, (), id, value, isPublic, timestamp)
    };
    struct Request {
        std::vector<Field> fields;

        ENGINE_DESCRIBE(Request, (), fields)
    };
    struct Response : ResponseBase {
        std::vector<std::string> outOfDateKeys;  ///< the fields that were not stored

        ENGINE_DESCRIBE(Response, (ResponseBase), outOfDateKeys)
    };
};

/// Gives the fields of the player's records that have reached the server since a moment.
struct GetUserDataUpdates : Servlet<GetUserDataUpdates> {
    static constexpr std::string_view servletPath = "qrux/getuserdataupdates";
    struct Field {
        std::string value;      ///< as JSON
        int64_t timestamp = 0;  ///< when the player changed it

        ENGINE_DESCRIBE(Field, (), value, timestamp)
    };
    struct Request {
        int64_t timestamp = 0;  ///< 0 asks for all fields

        ENGINE_DESCRIBE(Request, (), timestamp)
    };
    struct Response : ResponseBase {
        Engine::OrderedMap<std::string, Field> fields;  ///< by id

        ENGINE_DESCRIBE(Response, (ResponseBase), fields)
    };
};

/// Reads chosen fields of any player's records; of others only the public ones.
struct GetUserData : Servlet<GetUserData> {
    static constexpr std::string_view servletPath = "qrux/getuserdata";
    struct Request {
        std::vector<std::string> keys;
        std::optional<std::string> userId;  ///< none for the player who asks

        ENGINE_DESCRIBE(Request, (), keys, userId)
    };
    struct Response : ResponseBase {
        Engine::OrderedMap<std::string, std::string>
            fields;  ///< values as JSON; a key without one is left out

        ENGINE_DESCRIBE(Response, (ResponseBase), fields)
    };
};

/// Merges the counters of the player's wallet with the server's: the larger one of each stays.
struct SynchronizeWallet : Servlet<SynchronizeWallet> {
    static constexpr std::string_view servletPath = "qrux/synchronizewallet";
    /// What was ever earned, spent and bought.
    struct Currency {
        int64_t earned = 0;
        int64_t spent = 0;
        int64_t bought = 0;

        ENGINE_DESCRIBE(Currency, (), earned, spent, bought)
    };
    struct Item : Currency {
        std::string id;

        ENGINE_DESCRIBE(Item, (Currency), id)
    };
    struct Request {
        Currency soft;
        Currency hard;
        Currency rockets;
        std::vector<Item> items;  ///< those that changed since the last time
        std::optional<std::string> itemsCursor;
        int walletVersion = 1;
        int64_t modificationDate = 0;  ///< as the last answer gave it
        int totalItemCount = 0;        ///< of the whole wallet

        ENGINE_DESCRIBE(Request, (), soft, hard, rockets, items, itemsCursor, walletVersion, modificationDate,
                        totalItemCount)
    };
    struct Response : ResponseBase {
        Currency soft;
        Currency hard;
        Currency rockets;
        std::vector<Item> items;
        std::optional<std::string> itemsCursor;  ///< there are more items; none after the last ones
        int64_t modificationDate = 0;

        ENGINE_DESCRIBE(Response, (ResponseBase), soft, hard, rockets, items, itemsCursor, modificationDate)
    };
};

}  // namespace ZarvoNet::API::Qrux
