#pragma once

#include "game/foundation/Path.h"

#include <string_view>

/// The game's folders and files. Asking for one creates nothing but the folder for temporary files. What
/// belongs to the player lies in a folder of his account, or in "not-logged-in" before he has one, so these
/// paths change when he signs in or out.
namespace GamePaths {

Utils::Path savePath();
Utils::Path tempPath();
Utils::Path credential();  ///< the account that is signed in
Utils::Path logs();
Utils::Path cacheDir();          ///< what the server can send again
Utils::Path cachedLevels();      ///< downloaded levels and their metadata
Utils::Path cachedLevelMetas();  ///< the same folder

// What comes with the game.
Utils::Path bundledLevelDatas();
Utils::Path bundledLevelMetas();
Utils::Path bundledLevels();  ///< the list of them

// The player's own: kept, and re-fetchable.
Utils::Path GetUserSavePath(std::string_view userId);
Utils::Path GetUserTempPath(std::string_view userId);
Utils::Path userSavePath();
Utils::Path userTempPath();
Utils::Path notLoggedInSavePath();
Utils::Path notLoggedInTempPath();
Utils::Path cachedLevelDrafts();
Utils::Path newLevelDrafts();  ///< not yet uploaded
Utils::Path levelDraftManifest();
Utils::Path userData();           ///< records, wallet, attempts
Utils::Path otherPlayersData();   ///< public records of others
Utils::Path persistentReplays();  ///< of highscores not yet uploaded
Utils::Path cachedReplays();
Utils::Path unsyncedHighscores();
Utils::Path cachedHighscores();  ///< already uploaded

// Re-fetchable, for all accounts.
Utils::Path socialPicturesPath();
Utils::Path flagsPath();
Utils::Path eventsPath();

}  // namespace GamePaths
