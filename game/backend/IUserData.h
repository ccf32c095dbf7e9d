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

    /// When two devices have changed a record while apart, the later value of each field counts. This takes
    /// over what must not be lost of the other one, which is of the same class. Both devices call it, in any
    /// order, and must come to the same.
    virtual void Join(const IUserData&) {}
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
