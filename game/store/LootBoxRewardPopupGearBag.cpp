/*
 * Puts a gear bag on the stage in the cloth of its rarity and plays how it opens. SetBoxRarity has
 * to come first, as PlayAnimation looks for the bag and its lid on the stage that it sets.
 */
#include "game/store/LootBoxRewardPopupGearBag.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Enum.h"
#include "engine/data/Resources.h"
#include "engine/data/Type.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/math/Quaternion.h"
#include "engine/motion/Animation.h"
#include "game/foundation/StringExt.h"

using namespace Engine;

ENGINE_TYPE(LootBoxRewardPopupGearBag)

void LootBoxRewardPopupGearBag::SetBoxRarity(LootBoxManager::BoxRarity rarity) {
    SetStage("Menu/Components/GearBag");
    const auto cloth = Resources::Load<Texture>("Bags/GearBag_" + StringExt::ToLower(NameOf(rarity)));
    stage->ForEach<MeshRenderer>([&](MeshRenderer& part) {
        for (auto& material : part.materials)
            if (material->name == "bag") {
                // The part gets a copy of its own, so that the new cloth does not show on whatever
                // else uses the same material.
                material = std::make_shared<Material>(*material);
                material->SetTexture("_MainTex", cloth);
            }
    });
}

void LootBoxRewardPopupGearBag::PlayAnimation(double closedTime) {
    constexpr float openAngle = 105;  // degrees
    constexpr double openTime = 0.45;
    SceneObject& bag = *stage->FindDescendant("Bag");
    Animate(*this).Unscaled().ShakeScale(bag, 0.08f, closedTime);
    // BackOut runs a little beyond 1 before it settles, so the lid swings past 105 degrees and
    // falls back.
    Animate(*this).Unscaled().Wait(closedTime).Run(openTime, Ease::BackOut, [&bag](float share) {
        bag.FindDescendant("lid")->transform.SetLocalRotation(AngleAxis(openAngle * share, {1, 0, 0}));
    });
}
