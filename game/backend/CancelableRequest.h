#pragma once

#include "engine/core/Component.h"

#include <string_view>

/// Hosts the requests of one purpose, such as filling one list, so that a newer one replaces the older.
class CancelableRequest : public Engine::Component {
public:
    /// Cancels what the slot holds and puts a new host into it, on a child of the owner's object.
    static CancelableRequest& Renew(Engine::Component& owner, Engine::Ref<CancelableRequest>& slot);

    /// Ends the requests; their promises stay silent.
    void CancelRequest();
};
