#pragma once

#include "engine/core/DateTime.h"
#include "engine/data/Describe.h"

#include <optional>

namespace ZarvoNet {

/// What each record of the player's progress is: a described class whose own fields are kept in step with the
/// server one by one. See MyUserData.
///
///     struct Garage : IPublicUserData {
///         std::vector<std::string> bikes;
///         /// A bike that either device has won stays.
///         void Join(const Garage& one, const Garage& other);
///         ENGINE_DESCRIBE(Garage, (IPublicUserData), bikes)
///     };
///
/// Each has a function Join, which says what holds when two devices have changed the record while apart. It
/// is called on a record that holds the later value of each field, and gets the records that the two had.
/// What the player has chosen is right by then; what he has reached or counted has to be brought together.
/// Either device may be the one, and both must come to the same. Money, things and experience are no matter
/// of records, and nor is what happens only once: see Wallet.
///
/// With `static constexpr bool changesAsOne = true` the later values are all of one device. That is for
/// fields that mean nothing without each other. With `isOfAccount` the record does not go along to the
/// player's accounts on other servers: each has its own.
struct IUserData {
    virtual ~IUserData() = default;

    /// Repairs what values from a file or from the server may lack. It must bear being called again.
    virtual void OnLoad() {}
    /// Brings the fields up to date with what is derived from them.
    virtual void BeforeSave() {}
    /// The date of all changes, where devices that disagree go by what the record tells of. Without one the
    /// later change counts.
    virtual std::optional<Engine::DateTime> since() const { return {}; }

    ENGINE_DESCRIBE(IUserData, ())
};

/// A record that other players may read.
struct IPublicUserData : IUserData {
    ENGINE_DESCRIBE(IPublicUserData, (IUserData))
};

}  // namespace ZarvoNet
