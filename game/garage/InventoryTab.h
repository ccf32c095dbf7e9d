/*
 * Gives the garage's pages two hooks: GarageMenu calls OnEnter after it has activated a page, and
 * OnLeave before it deactivates it.
 */
#pragma once

#include "engine/core/Component.h"
#include "engine/data/Describe.h"

/// A page of the garage.
class InventoryTab : public Engine::Component {
public:
    virtual void OnEnter() {}
    virtual void OnLeave() {}

    ENGINE_DESCRIBE(InventoryTab, (Engine::Component))
};
