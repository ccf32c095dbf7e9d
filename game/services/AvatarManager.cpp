/*
 * Gets the pictures of players from memory, from files or from the server, and changes the
 * player's own. GetAvatar finds or adds an entry through Use, starts a Download when the entry is
 * due, waits for it and gives the texture or the default picture. UploadAvatar and ClearAvatar
 * change the server first and the local copies only after it has agreed. ReadPicture and
 * GetSocialAvatar give pictures that do not enter the cache.
 */
#include "game/services/AvatarManager.h"

#include "engine/core/Application.h"
#include "engine/core/Background.h"
#include "engine/core/Files.h"
#include "engine/core/PerRun.h"
#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/net/WebRequest.h"
#include "game/backend/AvatarFile.h"
#include "game/backend/GamePaths.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/api/Accounts.h"
#include "game/backend/records/Stats.h"
#include "game/foundation/FileUtil.h"
#include "game/foundation/PathUtil.h"
#include "game/foundation/TimeUtil.h"
#include "game/services/GameServices.h"

#include <algorithm>

using namespace Engine;
using ZarvoNet::GlobalSettings;
using ZarvoNet::Qrux::UserData::Stats;

namespace AvatarManager {
namespace {

constexpr float timeToLive = 7200;   // seconds, as the next one
constexpr double retryInterval = 8;  // after a failure
constexpr int retryCount = 5;        // after the first attempt
constexpr size_t maxCachedAvatars = 50;
constexpr int maxPictureSize = 300;  // pixels

struct AvatarDownload {
    std::string userId;
    std::shared_ptr<Texture> texture;  // none for a player who has chosen none
    DateTime lastDownload;             // or when its file was written
    Promise<> loading = Promise<>::Resolved();

    Avatar avatar() const { return texture ? Avatar{texture, true} : defaultAvatar(); }
    // An entry that is still loading is not due, so callers who ask meanwhile share one download.
    bool isDue() const {
        return !loading.isPending() && Utils::TimeUtil::IsOlderThanSeconds(lastDownload, timeToLive);
    }
};

PerRun<std::vector<AvatarDownload>> cache;  // the one used last at the end

std::string FileNameOf(const std::string& userId) {
    return Utils::PathUtil::FileNameOf(userId) + ".png";
}

Utils::Path FileOf(const std::string& userId) {
    return GamePaths::socialPicturesPath().WithFileName(FileNameOf(userId));
}

std::shared_ptr<Texture> Decode(const std::string& file) {
    if (!ZarvoNet::AvatarFile::IsPossible(file)) throw std::runtime_error("This is no picture of a player");
    Image image = Image::Decode(file);
    // Transparency is dropped and the colours stay as they are, while CutOut blends them with
    // white.
    for (Image::Pixel& pixel : image.data()) pixel[3] = 255;
    return std::make_shared<Texture>(std::move(image));
}

/// A square, without anything that one could see through.
Image CutOut(Image image) {
    while (std::min(image.width(), image.height()) >= 2 * maxPictureSize) image = image.Halved(false);
    // The shorter side is below 600 by now, but can exceed 300: 1300 by 2000 becomes 650 by 1000,
    // then 325 by 500. The square is then 325 wide, cut from the middle.
    const int side = std::min(image.width(), image.height());
    const int left = (image.width() - side) / 2, bottom = (image.height() - side) / 2;
    Image square(side, side);
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x)
            for (size_t channel = 0; channel < 3; ++channel) {
                const Image::Pixel& pixel = image.At(left + x, bottom + y);
                // Blends with white by the pixel's opacity: a channel of 55 at opacity 51 gives
                // 255 - 200 * 51 / 255 = 215, and full transparency gives 255.
                square.At(x, y)[channel] =
                    static_cast<uint8_t>(255 - (255 - pixel[channel]) * pixel[3] / 255);
            }
    return square;
}

/// None when the file is missing or broken.
std::shared_ptr<Texture> LoadCachedTexture(const Utils::Path& file) {
    try {
        if (file.Exists()) return Decode(file.ReadData());
    } catch (const std::exception& error) {
        // A broken file is only logged and then counts as missing, so that the picture can be
        // fetched anew.
        Log::Exception(error);
    }
    return nullptr;
}

// Finds the entry of a player or adds one, and puts it at the end. The reference holds only until
// the cache changes again, so callers look the entry up anew instead of keeping it.
AvatarDownload& Use(const std::string& userId) {
    const auto found = std::ranges::find(*cache, userId, &AvatarDownload::userId);
    if (found != cache->end()) {
        // Moves the entry to the end and keeps the order of the others: using a in a, b, c gives
        // b, c, a. So the first is the one unused for longest.
        std::rotate(found, found + 1, cache->end());
        return cache->back();
    }
    AvatarDownload added{.userId = userId};
    const Utils::Path file = FileOf(userId);
    if (!Utils::TimeUtil::IsOlderThanSeconds(file.lastWriteTimeUtc(), timeToLive)) {
        added.texture = LoadCachedTexture(file);
        // The age counts from the writing of the file, not from now: a file 90 minutes old is due
        // again in 30.
        if (added.texture) added.lastDownload = file.lastWriteTimeUtc();
    }
    // Only the entry in memory goes; the file stays and can fill a new entry while it is young
    // enough.
    if (cache->size() == maxCachedAvatars) cache->erase(cache->begin());
    return cache->emplace_back(std::move(added));
}

/// Keeps what has been found out, as long as anybody cares.
void Keep(const std::string& userId, std::shared_ptr<Texture> texture) {
    // Searches without Use, so that a finished download neither changes the order nor brings back
    // an entry that has been dropped.
    const auto entry = std::ranges::find(*cache, userId, &AvatarDownload::userId);
    if (entry != cache->end()) entry->texture = std::move(texture);
}

void SetHasChosenPicture(bool hasChosen) {
    auto& stats = UserDataManager::Get<Stats>();
    // Saves only on a real change, since this runs after each answer that holds the player's own
    // picture.
    if (std::exchange(stats.data.hasChosenProfilePicture, hasChosen) != hasChosen) stats.Save();
}

/// Remembers in the player's own files that he has a picture.
void NoteOwnAvatar(const std::string& address) {
    SetHasChosenPicture(true);
    // Needs a credential to be there; Fetch checks that before it calls.
    auto& credential = *Service<GlobalSettings>().credential;
    if (credential.avatarUrl == address) return;
    credential.avatarUrl = address;
    credential.Save();
}

/// Where a picture lies. What came over a safe connection is fetched over one, too.
std::string SafeAddress(std::string address) {
    if (address.starts_with("http:") && Service<GlobalSettings>().serverUrl.starts_with("https:"))
        address.insert(4, "s");
    return address;
}

/// Asks the server once. Gives an empty text when the player has chosen no picture.
Promise<std::string> Fetch(Component& helper, std::string userId) {
    const ZarvoNet::API::GetAvatar::Request question{.userId = userId};
    const auto answer = co_await ZarvoNet::API::GetAvatar::SendRequest(helper, question);
    if (!answer.hasChosenAvatar || answer.imageUrl.empty()) co_return "";
    const std::string address = SafeAddress(answer.imageUrl);
    const auto& me = Service<GlobalSettings>().credential;
    // Noted before the picture itself is fetched, and without the size that is added to the
    // address below.
    if (me && me->IsMe(userId)) NoteOwnAvatar(address);
    const WebRequest request{.url = address + "=s" + std::to_string(maxPictureSize),
                             .mostBytes = ZarvoNet::AvatarFile::mostBytes};
    const WebAnswer picture = co_await request.Send(helper);
    // A picture that is gone counts as none chosen, so it is not tried again.
    if (picture.status == 404) co_return "";
    if (picture.status >= 400) throw std::runtime_error(std::to_string(picture.status) + " from " + address);
    co_return picture.body;
}

Promise<> Download(Component& helper, std::string userId) {
    std::string file;
    // Counts from 5 down to 0, which makes six attempts with five waits of 8 seconds between them.
    // The last failure goes on to whoever waits.
    for (int retries = retryCount;; --retries) {
        try {
            file = co_await Fetch(helper, userId);
            break;
        } catch (const Rejection& rejection) {
            Log::Warning("The picture of " + userId + " cannot be fetched: " + rejection.failure.message);
            if (retries == 0) throw;
        }
        // Stands behind the handler because C++ allows no co_await inside a catch block.
        co_await UnscaledSeconds(retryInterval);
    }
    // The old picture goes first, so an empty answer or a file that cannot be decoded leaves the
    // default one.
    Keep(userId, nullptr);
    if (file.empty()) co_return;
    // Decoding comes before saving, so a file that fails here is never written. What is saved are
    // the bytes as they came.
    Keep(userId, Decode(file));
    Utils::FileUtil::SaveFile(FileOf(userId), file);
    // Keeps programs that collect pictures out of the folder.
    const Utils::Path marker = GamePaths::socialPicturesPath().WithFileName(".nomedia");
    if (!marker.Exists()) Utils::FileUtil::SaveFile(marker, "");
}

// Drops both copies, as Use would otherwise fill a new entry from the old file. The player must
// have a credential, or value() throws.
void RemoveUserAvatarCache() {
    const std::string& userId = Service<GlobalSettings>().credential.value().userId;
    std::erase_if(*cache, [&](const AvatarDownload& entry) { return entry.userId == userId; });
    FileOf(userId).Delete();
}

}  // namespace

Avatar defaultAvatar() {
    return {Resources::Load<Texture>("ProfilePictures/DefaultProfilePicture"), false};
}

std::shared_ptr<Texture> PictureOfOpponent(const Avatar& avatar) {
    // The flag tells a chosen picture from the default one, which is replaced here by that for
    // opponents.
    return avatar.hasChosenAvatar ? avatar.texture
                                  : Resources::Load<Texture>("ProfilePictures/DefaultOpponentPicture");
}

Promise<Avatar> GetAvatar(Component& /*listener*/, std::string userId) {
    if (userId.empty()) co_return defaultAvatar();
    if (Use(userId).isDue()) {
        // Set before the download begins, so a failed one counts too: while the entry stays, the
        // next attempt comes after two hours, and callers until then get what the entry holds.
        Use(userId).lastDownload = Application::Current().clock.utcNow();
        // Runs on the application's helper instead of the listener, because other callers may be
        // waiting for the same download.
        Use(userId).loading = Download(Application::Current().helper(), userId);
    }
    // A copy, since the entry can move or be dropped during the wait. Use looks it up again
    // afterwards.
    const Promise<> loading = Use(userId).loading;
    if (loading.isPending()) co_await loading;
    co_return Use(userId).avatar();
}

Promise<> UploadAvatar(Component& listener, std::shared_ptr<Texture> texture) {
    if (!texture) throw std::runtime_error("Texture parameter is null");
    const std::vector<ZarvoNet::ZNFile> files{{"blob", texture->image().ToPng()}};
    const ZarvoNet::UploadRequest request;
    co_await ZarvoNet::API::UploadAvatar::SendRequest(listener, request, files);
    // Must come before SaveFile, as it deletes the file of the same name. The next GetAvatar then
    // reads the new file, which is young enough to need no download.
    RemoveUserAvatarCache();
    const std::string userId = Service<GlobalSettings>().credential.value().userId;
    Utils::FileUtil::SaveFile(FileOf(userId), files.front().data);
    SetHasChosenPicture(true);
}

Promise<> ClearAvatar(Component& listener) {
    const ZarvoNet::API::ClearAvatar::Request request;
    co_await ZarvoNet::API::ClearAvatar::SendRequest(listener, request);
    RemoveUserAvatarCache();
    SetHasChosenPicture(false);
}

Promise<Avatar> ReadPicture(Component& listener, std::string file) {
    // Reading, decoding and cutting happen in the background; the texture is made only afterwards,
    // in Then. The flag is false, as nothing has been uploaded yet.
    return InBackground(listener, [file] { return CutOut(Image::Decode(ReadFile(file))); })
        .Then([](const Image& image) {
            return Avatar{std::make_shared<Texture>(image), false};
        });
}

Promise<Avatar> GetSocialAvatar(Component& listener) {
    const auto& user = GameServices::localUser();
    if (!user) return Promise<Avatar>::Rejected("No service knows the player");
    const Utils::Path folder = GamePaths::socialPicturesPath().AppendDir("social");
    return Utils::FileUtil::LoadFile(listener, folder.WithFileName(FileNameOf(user->id)))
        .Then([](const std::string& file) {
            // Decode throws on a file that cannot be a picture of a player.
            return Avatar{Decode(file), false};
        });
}

}  // namespace AvatarManager
