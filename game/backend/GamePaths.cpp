/*
 * Builds the paths of the game from three roots: the save folder, the temporary folder and the
 * bundled assets. Paths of the player pass through UserFolder, which looks at GlobalSettings on
 * each call, so the same function can give another folder after a change of account.
 * ServerName::credential is defined here too, since it needs savePath, and GamePaths::credential
 * asks the current ServerName for it.
 */
#include "game/backend/GamePaths.h"

#include "engine/data/Service.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/ServerName.h"
#include "game/foundation/PathUtil.h"

using Utils::Path;

namespace GamePaths {
namespace {

constexpr std::string_view notLoggedIn = "not-logged-in";

// A credential takes precedence over sharedFolder, which counts only while there is none. If the
// chosen name is empty, the folder for players without an account is used.
std::string UserFolder() {
    const auto& settings = Engine::Service<ZarvoNet::GlobalSettings>();
    // The const reference also keeps the string alive if the conditional yields a temporary.
    const std::string& name = settings.credential ? settings.credential->folderName() : settings.sharedFolder;
    return name.empty() ? std::string(notLoggedIn) : Utils::PathUtil::FileNameOf(name);
}

}  // namespace

Path savePath() {
    return Utils::PathUtil::SavePath();
}
Path tempPath() {
    return Utils::PathUtil::TempPath();
}
Path credential() {
    return Engine::Service<ZarvoNet::ServerName>().credential();
}
Path logs() {
    return savePath().AppendDir("Logs");
}
Path cacheDir() {
    return savePath().AppendDir("Cache");
}
Path cachedLevels() {
    return cacheDir().AppendDir("Levels");
}
Path cachedLevelMetas() {
    return cachedLevels();
}

Path bundledLevelDatas() {
    return Path(Utils::PathUtil::StreamingAssetsPath()).AppendDir("Levels").AppendDir("Data");
}
Path bundledLevelMetas() {
    return Path(Utils::PathUtil::StreamingAssetsPath()).AppendDir("Levels").AppendDir("Meta");
}
Path bundledLevels() {
    return Path(Utils::PathUtil::StreamingAssetsPath()).AppendDir("Levels").WithFileName("levels.json");
}

// Cleans the id with FileNameOf just as UserFolder does, so an id equal to the credential's
// folderName leads to the same folder as userSavePath.
Path GetUserSavePath(std::string_view userId) {
    return savePath().AppendDir(Utils::PathUtil::FileNameOf(userId));
}
Path GetUserTempPath(std::string_view userId) {
    return tempPath().AppendDir(Utils::PathUtil::FileNameOf(userId));
}
Path userSavePath() {
    return savePath().AppendDir(UserFolder());
}
Path userTempPath() {
    return tempPath().AppendDir(UserFolder());
}
// Unlike userSavePath, this stays the same while somebody is signed in, so what was stored before
// can still be found.
Path notLoggedInSavePath() {
    return savePath().AppendDir(notLoggedIn);
}
Path notLoggedInTempPath() {
    return tempPath().AppendDir(notLoggedIn);
}
Path cachedLevelDrafts() {
    return userSavePath().AppendDir("Drafts");
}
Path newLevelDrafts() {
    return cachedLevelDrafts().AppendDir("New");
}
Path levelDraftManifest() {
    return cachedLevelDrafts().WithFileName("manifest");
}
Path userData() {
    return userSavePath().AppendDir("Data");
}
Path otherPlayersData() {
    return userSavePath().AppendDir("OtherPlayers");
}
Path persistentReplays() {
    return userSavePath().AppendDir("Replays");
}
// Lies below the temporary folder, while persistentReplays has a folder of the same name below the
// save folder; the two must not be mixed up.
Path cachedReplays() {
    return userTempPath().AppendDir("Replays");
}
Path unsyncedHighscores() {
    return userSavePath().AppendDir("Highscores");
}
Path cachedHighscores() {
    return userTempPath().AppendDir("Highscores");
}

Path socialPicturesPath() {
    return tempPath().AppendDir("SocialPictures");
}
Path flagsPath() {
    return tempPath().AppendDir("Flags");
}
Path eventsPath() {
    return tempPath().AppendDir("Events");
}

}  // namespace GamePaths

// An empty server text gives "credential.qrux", any other one "credential-" with the cleaned text
// and ".qrux". CredentialFiles relies on this beginning and ending when it searches the folder.
Path ZarvoNet::ServerName::credential() const {
    const std::string server = text.empty() ? "" : '-' + Utils::PathUtil::FileNameOf(text);
    return GamePaths::savePath().WithFileName("credential" + server + ".qrux");
}
