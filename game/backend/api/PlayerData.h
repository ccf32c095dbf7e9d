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
    /// The field that tells when the player has deleted all others.
    static constexpr std::string_view deletion = "deletion";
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

/// Brings together what the devices of a player have earned and spent. Each tells what it did since the
/// server last answered it.
struct SynchronizeWallet : Servlet<SynchronizeWallet> {
    static constexpr std::string_view servletPath = "qrux/synchronizewallet";
    static constexpr int mostDoneOnce = 1000;                ///< deeds that devices remember
    static constexpr std::string_view emptying = "emptied";  ///< the deed of a player who deletes his wallet
    /// What was ever earned, spent and bought.
    struct Currency {
        int64_t earned = 0;
        int64_t spent = 0;
        int64_t bought = 0;  ///< came with something that was paid for

        int64_t amount() const { return earned + bought - spent; }
        Currency operator+(const Currency& other) const {
            return {earned + other.earned, spent + other.spent, bought + other.bought};
        }
        Currency operator-(const Currency& other) const {
            return {earned - other.earned, spent - other.spent, bought - other.bought};
        }
        bool operator==(const Currency&) const = default;

        ENGINE_DESCRIBE(Currency, (), earned, spent, bought)
    };
    struct Item : Currency {
        std::string id;

        ENGINE_DESCRIBE(Item, (Currency), id)
    };
    /// Changes that count once, however often and from however many devices they reach the server.
    struct Deed {
        /// What the name of a game's run begins with.
        static constexpr std::string_view runMark = "run-";

        std::string name;    ///< of the game's run that made them, or of something that happens only once
        int64_t number = 1;  ///< grows from one deed to the next of the same run
        bool happensOnce() const { return !name.starts_with(runMark); }
        Currency soft;
        Currency hard;
        Currency rockets;
        Engine::OrderedMap<std::string, Currency> items;  ///< by id

        ENGINE_DESCRIBE(Deed, (), name, number, soft, hard, rockets, items)
    };
    /// The server counts the deeds. What the device knows besides is the server's own; only when the server
    /// was started anew since it last answered, the device tells all of it. The database may have been put
    /// back to an earlier day, and then the counters are raised to those given, which are without the deeds.
    struct Request {
        Currency soft;
        Currency hard;
        Currency rockets;
        std::vector<Item> items;  ///< those that changed since the last time, or all
        std::optional<std::string> itemsCursor;
        int walletVersion = 2;
        int64_t modificationDate = 0;  ///< as the last answer gave it
        int totalItemCount = 0;        ///< of the whole wallet
        std::vector<Deed> deeds;       ///< the oldest first
        std::string serverRun;         ///< as the last answer gave it; empty along with all that there is
        std::vector<std::string> doneOnce;  ///< deeds that the counters hold; only along with all

        ENGINE_DESCRIBE(Request, (), soft, hard, rockets, items, itemsCursor, walletVersion, modificationDate,
                        totalItemCount, deeds, serverRun, doneOnce)
    };
    struct Response : ResponseBase {
        Currency soft;
        Currency hard;
        Currency rockets;
        std::vector<Item> items;
        std::optional<std::string> itemsCursor;  ///< there are more items; none after the last ones
        int64_t modificationDate = 0;
        bool hasCountedDeeds = false;  ///< the counters are with all deeds of the request
        bool lacksItems = false;       ///< all should be sent again; nothing else of the answer counts then
        std::string serverRun;         ///< changes with each start of the server
        std::vector<std::string> doneOnce;  ///< deeds of all devices that happen only once, the latest last
        bool wasEmptied = false;   ///< the player has deleted what the device knew: only the answer holds
        bool hasLostData = false;  ///< the database was put back, and may lack what the device has

        ENGINE_DESCRIBE(Response, (ResponseBase), soft, hard, rockets, items, itemsCursor, modificationDate,
                        hasCountedDeeds, lacksItems, serverRun, doneOnce, wasEmptied, hasLostData)
    };
};

}  // namespace ZarvoNet::API::Qrux
