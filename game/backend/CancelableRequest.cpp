/*
 * Swaps one host of requests for another: the host in the slot is cancelled by removing its whole
 * object, and only then does a fresh child of the owner take its place.
 */
#include "game/backend/CancelableRequest.h"

#include "engine/core/SceneObject.h"

CancelableRequest& CancelableRequest::Renew(Engine::Component& owner, Engine::Ref<CancelableRequest>& slot) {
    if (slot) slot->CancelRequest();
    auto& request =
        Engine::SceneObject::Create("Cancelable Request", &owner.object()).Add<CancelableRequest>();
    slot = request;
    return request;
}

void CancelableRequest::CancelRequest() {
    object().RemoveNow();
}
