#pragma once

#include "engine/ui/GridScroller.h"
#include "game/backend/User.h"

namespace Engine {
class Picture;
class Plate;
class Text;
}  // namespace Engine

class ProfilePicture;

/// A player on a board: his place or medal, his picture, his name, and what he is measured by. Its template
/// is "Board/Row"; boards add what else they need.
class BoardRow : public Engine::CellView {
public:
    Engine::Ref<Engine::Plate> background;
    Engine::Ref<Engine::SceneObject> ownBackground;  ///< of who is signed in
    Engine::Ref<Engine::Picture> medal;              ///< in place of the first three numbers
    Engine::Ref<Engine::Text> position, username, value;
    Engine::Ref<ProfilePicture> avatar;

    /// A place of 0 is not known yet.
    void Show(int64_t place, const User& user, const std::string& valueText);

    ENGINE_DESCRIBE(BoardRow, (Component), background, ownBackground, medal, position, username, value,
                    avatar)
};
