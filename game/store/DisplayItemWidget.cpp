/*
 * Presents one thing that the player has got and remembers whether he has taken it. Init fills the
 * widget and chooses the words for wearing or claiming; OnClickEquip then does either.
 */
#include "game/store/DisplayItemWidget.h"

#include "engine/data/Localisation.h"
#include "engine/data/Type.h"

using namespace Engine;

ENGINE_TYPE(DisplayItemWidget)

void DisplayItemWidget::Init(const Thing& newThing, int compensation) {
    thing = newThing;
    picture->Show(thing);
    kindLabel->text = thing.kind();
    nameLabel->text = thing.name();
    statComparison->Init({thing.id});
    if (!thing.part()) {  // the picture has the room of the stats
        constexpr float room = 92;
        // The edges move from where they are, so a second Init for such a thing would shift them
        // again.
        for (float* edge : {&top->offsetMin.y, &words->offsetMin.y, &words->offsetMax.y}) *edge -= room;
    }
    duplicate->SetActive(compensation > 0);
    duplicateLabel->text =
        Localisation::Text("Menus/Bags/Duplicate", {{"MONEY", Thing{"soft_currency", compensation}.name()}});
    // Kept from the start, because canEquip asks the thing anew each time.
    isNewWear = canEquip();
    equipButtonText->SetTerm(isNewWear ? "Menus/Garage/Equip" : "Menus/Garage/Claim");
    equippedText->SetTerm(isNewWear ? "Menus/Garage/Equipped" : "Menus/Garage/Claimed");
}

// Some garments come as a whole set.
void DisplayItemWidget::OnFrame() {
    if (isNewWear && thing.isWorn()) OnClickEquip();
}

void DisplayItemWidget::OnClickEquip() {
    // OnFrame comes here in every frame while the new thing is worn, so only the first call may
    // act.
    if (wasTaken) return;
    wasTaken = true;
    if (canEquip()) thing.Equip();
    equipButton->SetActive(false);
    equipped->SetActive(true);
}
