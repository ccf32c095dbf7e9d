#pragma once

namespace Engine {
class Component;
}

namespace Utils::UserDataUtil {

/// Deletes what was kept of other players and has not been asked for in seven days, one file in a frame.
void DeleteOtherPlayersData(Engine::Component& listener);
/// The same for what lies right in the folder for temporary files, such as tracks for other games.
void ClearOldTempFiles(Engine::Component& listener);

}  // namespace Utils::UserDataUtil
