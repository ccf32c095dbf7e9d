/*
 * Fills one row of a board from a place, a user and a finished text. Each call sets both the medal
 * look and the plain look, so a row that is used again keeps neither from the player before.
 */
#include "game/menus/boards/BoardRow.h"

#include "engine/data/Resources.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Plate.h"
#include "engine/ui/Text.h"
#include "game/backend/UserName.h"
#include "game/menus/ProfilePicture.h"

#include <array>

using namespace Engine;

ENGINE_TYPE(BoardRow)

void BoardRow::Show(int64_t place, const User& user, const std::string& valueText) {
    constexpr std::array<const char*, 3> medals{"gold", "silver", "bronze"};
    const bool hasMedal = place >= 1 && place <= std::ssize(medals);
    // Place 2 gives "silver", and with it "silverTop", "silverBottom" and "Icons/medal-silver";
    // place 4 gives sand and the number 4.
    const std::string metal = hasMedal ? medals[static_cast<size_t>(place - 1)] : "";
    background->colour = Style::ColourOf(hasMedal ? metal + "Top" : "sand");
    background->lowerColour = Style::ColourOf(hasMedal ? metal + "Bottom" : "sand");
    medal->object().SetActive(hasMedal);
    if (hasMedal) medal->texture = Resources::Load<Texture>("Icons/medal-" + metal);
    position->text = hasMedal || place < 1 ? "" : std::to_string(place);
    ownBackground->SetActive(user.isMe());
    username->text = NameOf(user);
    value->text = valueText;
    avatar->isOpponent = !user.isMe();
    avatar->UseDefaultAvatar();  // until his own is there
    avatar->LoadAvatar(user.userId);
}
