#pragma once

#include "engine/ui/Picture.h"
#include "engine/ui/Plate.h"
#include "game/economy/BoxRarity.h"
#include "game/showroom/BikePartModel.h"
#include "game/showroom/Thing.h"

/// A thing on the colour of its kind; the template "Store/Thing" has one.
class ThingPicture : public Engine::Component {
public:
    Engine::Ref<Engine::Plate> ground;
    Engine::Ref<Engine::Picture> backdrop;    ///< over the ground, for offers that have one
    Engine::Ref<Engine::SceneObject> shadow;  ///< for pictures without one
    Engine::Ref<Engine::Picture> picture;
    Engine::Ref<Engine::Picture> colouredPicture;
    Engine::Ref<BikePartModel> model;
    bool isTurning = false;  ///< parts of bikes turn; for large pictures

    void Show(const Thing& thing);
    void ShowBag(LootBoxManager::BoxRarity rarity);
    /// Shows an offer of the store by the pictures that its table names. False when there is none.
    bool ShowOffer(const std::string& background, const std::string& overlay);

    /// "Things/bag epic"
    static std::string PictureOf(LootBoxManager::BoxRarity rarity);

    ENGINE_DESCRIBE(ThingPicture, (Engine::Component), ground, backdrop, shadow, picture, colouredPicture,
                    model, isTurning)

private:
    void Show(const Engine::Colour& colour, const std::string& texture);

    int shown = 0;  ///< counts what it has shown
};
