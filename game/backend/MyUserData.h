#pragma once

#include "game/backend/UserRecord.h"

namespace ZarvoNet {

/// A record of the player's progress. It lives in a file of this device and, once he has signed in, on the
/// server, so that every device of his has the newest value of each field. UserDataManager owns it.
///
/// An update from the server can replace any field between two frames: keep no references into the record.
template <class T>
class MyUserData : public UserRecord {
    static_assert(
        requires(T record, const T& side) { record.Join(side, side); },
        "A record says in Join what holds when two devices have changed it; see IUserData");

public:
    MyUserData() : UserRecord(Engine::TypeOf<T>()), data(*static_cast<T*>(record())) {}

    T& data;

private:
    bool changesAsOne() const override {
        return requires {
            requires T::changesAsOne;
        };
    }
    bool isOfAccount() const override {
        return requires {
            requires T::isOfAccount;
        };
    }
    void Join(const void* one, const void* other) override {
        data.Join(*static_cast<const T*>(one), *static_cast<const T*>(other));
    }
};

}  // namespace ZarvoNet
