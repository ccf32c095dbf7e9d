#pragma once

#include "engine/data/Describe.h"

namespace ZarvoNet {

/// What each record of the player's progress is: a described class whose own fields are kept in step with the
/// server one by one. See MyUserData.
///
///     struct Garage : IPublicUserData {
///         std::vector<std::string> bikes;
///         ENGINE_DESCRIBE(Garage, (IPublicUserData), bikes)
///     };
struct IUserData {
    virtual ~IUserData() = default;

    /// Repairs what values from a file or from the server may lack. It must bear being called again.
    virtual void OnLoad() {}
    /// Brings the fields up to date with what is derived from them.
    virtual void BeforeSave() {}

    ENGINE_DESCRIBE(IUserData, ())
};

/// A record that other players may read.
struct IPublicUserData : IUserData {
    ENGINE_DESCRIBE(IPublicUserData, (IUserData))
};

}  // namespace ZarvoNet
