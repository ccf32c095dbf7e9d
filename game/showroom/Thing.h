#pragma once

#include "engine/math/Colour.h"
#include "game/economy/BikePart.h"
#include "game/showroom/IconStudio.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct Reward;

/// Something that players get, the way all screens show it: an item, an amount of money or experience.
struct Thing {
    std::string id;  ///< of an item, or "soft_currency", "hard_currency" and "xp_item" as in the tables
    int amount = 1;

    /// All that a reward holds: money first, then experience, then the items in their order.
    static std::vector<Thing> Of(const Reward& reward);

    bool isItem() const;
    /// What kind of thing it is, such as "Rare tier 2"; empty for money.
    std::string kind() const;
    /// The same for a plate in the colour of its kind.
    std::string badge() const;
    /// Its name, or the amount behind its sign.
    std::string name() const;

    /// Whether it is on the player's bike or rider.
    bool isWorn() const;
    /// Whether the player can put it on as he is now. A decal needs a part of its tier on the bike.
    bool CanEquip() const;
    /// Puts it on and saves that.
    void Equip() const;

    // What it looks like: a picture on the colour of its kind.
    Engine::Colour ground() const;
    std::string picture() const;
    /// The bike part as the player would see it on his bike, or one that wears the decal; none for anything
    /// else.
    std::optional<BikePart> part() const;
    /// A picture of the thing itself, for parts of bikes and for gear, which takes the place of the other.
    std::optional<Engine::Promise<IconStudio::Icon>> Film() const;
    /// A second picture over the first, which takes this colour. Empty for none.
    std::string colouredPicture() const;
    Engine::Colour colour() const;
};
