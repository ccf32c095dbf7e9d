/*
 * Puts a thing, a loot bag or a store offer on a coloured ground. Each of the public methods goes
 * through the private Show, which clears what the last thing left behind, and then adds its own
 * layers. Icons that have to be filmed arrive later and replace the flat picture, if the same
 * thing is still on display.
 */
#include "game/showroom/ThingPicture.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Enum.h"
#include "engine/data/Resources.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "engine/draw/Texture.h"
#include "engine/math/Scalar.h"
#include "game/foundation/StringExt.h"

using namespace Engine;

ENGINE_TYPE(ThingPicture)

namespace {

std::string NameOf(LootBoxManager::BoxRarity rarity) {
    return StringExt::ToLower(Engine::NameOf(rarity));
}

// In the middle of a row.
Colour ColourAt(const Image& image, int row) {
    const auto& pixel = image.At(image.width() / 2, row);
    // Turns a byte into a share from 0 to 1: 51 becomes 0.2.
    const auto share = [](uint8_t value) { return static_cast<float>(value) / 255; };
    return {share(pixel[0]), share(pixel[1]), share(pixel[2])};
}

}  // namespace

void ThingPicture::Show(const Thing& thing) {
    Show(thing.ground(), thing.picture());
    // A turning model replaces the flat picture, so no icon is filmed for it.
    if (const auto part = isTurning ? thing.part() : std::nullopt) {
        picture->texture = nullptr;
        model->SetBikePart(*part);
        return;
    }
    // The number is kept with the request. If something else has been shown before the icon is
    // ready, the numbers differ and the late icon is dropped.
    if (const auto film = thing.Film())
        film->Done(*this, [this, number = shown](const IconStudio::Icon& icon) {
            if (number == shown) picture->texture = icon;
        });
    const std::string coloured = thing.colouredPicture();
    if (coloured.empty()) return;
    colouredPicture->texture = Resources::Load<Texture>(coloured);
    colouredPicture->colour = thing.colour();
}

void ThingPicture::ShowBag(LootBoxManager::BoxRarity rarity) {
    Show(Style::ColourOf(NameOf(rarity)), PictureOf(rarity));
}

bool ThingPicture::ShowOffer(const std::string& background, const std::string& overlay) {
    const std::string path = "Store/" + overlay;
    // Checked before anything changes, so after a false result the earlier picture still stands.
    if (overlay.empty() || !Resources::Load<Texture>(path)) return false;
    Show(Style::ColourOf("inkRaised"), path);
    // Must follow Show, which switches the shadow on.
    shadow->SetActive(false);
    backdrop->texture = background.empty() ? nullptr : Resources::Load<Texture>("Store/" + background);
    if (!backdrop->texture) return true;
    // The ground goes on where the backdrop ends.
    const Image& image = backdrop->texture->image();
    ground->colour = ColourAt(image, image.height() - 1);
    ground->lowerColour = ColourAt(image, 0);
    return true;
}

std::string ThingPicture::PictureOf(LootBoxManager::BoxRarity rarity) {
    return "Things/bag " + NameOf(rarity);
}

void ThingPicture::Show(const Colour& colour, const std::string& texture) {
    // Makes icons that are still on their way for the last thing count as outdated.
    ++shown;
    shadow->SetActive(true);
    model->Clear();
    // Moves each channel 42 percent of the way to white: 0.5 becomes 0.71.
    ground->colour = Lerp(colour, Colour::white, 0.42f);
    ground->lowerColour = colour;
    picture->texture = Resources::Load<Texture>(texture);
    picture->colour = Colour::white;
    colouredPicture->texture = backdrop->texture = nullptr;
}
