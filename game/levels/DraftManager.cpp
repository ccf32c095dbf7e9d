#include "game/levels/DraftManager.h"

#include "engine/core/Application.h"
#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "game/backend/ErrorUtil.h"
#include "game/backend/GlobalSettings.h"
#include "game/foundation/FileUtil.h"
#include "game/foundation/TimeUtil.h"
#include "game/levels/LevelDataFormat.h"
#include "game/levels/LevelManager.h"

#include <algorithm>

#include <boost/algorithm/string/case_conv.hpp>

using Engine::Component;
using Engine::DateTime;
using Engine::Promise;
using Utils::Path;
using Utils::TimeUtil::serverTime;
using namespace ZarvoNet::API::Qrux;

namespace FileUtil = Utils::FileUtil;

namespace {

using DraftsById = Engine::OrderedMap<std::string, DraftMeta>;  // as the manifest's file has them

template <class List, class T>
bool Contains(const List& list, const T& value) {
    return std::ranges::find(list, value) != list.end();
}

DateTime Now() {
    return Engine::Application::Current().clock.utcNow();
}

bool isSignedIn() {
    return Engine::Service<ZarvoNet::GlobalSettings>().isLoggedIn();
}

// Whether another device can hardly have changed the draft since this one had the server's file.
bool IsFresh(const DraftMeta& draft) {
    const Engine::TimeSpan age = serverTime() - draft.lastSynced;
    return age >= Engine::TimeSpan() && age <= Engine::TimeSpan::Seconds(20) &&
           draft.modified.ToUtc() <= draft.lastSynced;
}

// The track has its shape already, so it counts as edited.
DraftManager::Draft NewCopy(const std::string& name, LevelEnvironmentType environment) {
    const DraftManager::Draft copy = DraftMeta::New();
    copy->name = name;
    copy->environment = environment;
    copy->modified = copy->created;
    return copy;
}

// The track, of which there may be no other copy in the world. Where its file is damaged, the one beside it
// takes its place.
Promise<std::string> ReadTrack(Component& listener, Path file) {
    for (const Path& version : FileUtil::VersionsOf(file)) {
        const auto loaded = FileUtil::LoadFile(listener, version);
        try {
            const std::string bytes = co_await loaded;
            LevelDataFormat::Read(nullptr, bytes);
            if (!file.Exists()) FileUtil::SaveRecord(file, bytes);
            co_return bytes;
        } catch (const std::exception& error) {
            FileUtil::SetAsideDamaged(version, error);
        }
    }
    throw Engine::Rejection(ErrorUtil::ForPlayer(Engine::Localisation::Text("Errors/NoDraft")));
}

void DeleteTrack(const Path& file) {
    for (const Path& version : FileUtil::VersionsOf(file)) version.Delete();
}

DraftsById ReadManifest(const Path& file) {
    for (const Path& version : FileUtil::VersionsOf(file)) {
        if (!version.Exists()) continue;
        try {
            return Engine::Json::Read<DraftsById>(version.ReadData());
        } catch (const std::exception& error) {
            FileUtil::SetAsideDamaged(version, error);
        }
    }
    return {};
}

}  // namespace

// --- The manifest

void DraftManager::FollowAccount() {
    const Path file = GamePaths::levelDraftManifest();
    if (file.dir == manifestFile.dir) return;
    if (request) request->CancelRequest();
    manifestFile = file;
    lastRequestFailure = lastServerDeleteTime = {};
    deletedDrafts.clear();
    LoadManifest();
}

void DraftManager::LoadManifest() {
    const Manifest before = std::exchange(drafts, {});
    queue.clear();
    for (const auto& [id, draft] : ReadManifest(manifestFile)) {
        // What a player did before he signed in moves into his account. Who shows or edits it goes on.
        const auto same = std::ranges::find(before, draft.filename, &DraftMeta::filename);
        drafts.push_back(same == before.end() ? std::make_shared<DraftMeta>(draft) : *same);
    }
    for (const Draft& draft : drafts)
        if (draft->isDeleted || draft->hasUnsentEdits || !draft->isUploaded) Enqueue(draft);
}

Promise<> DraftManager::SaveManifest() const {
    DraftsById byId;
    for (const Draft& draft : drafts) byId[draft->id] = *draft;
    return FileUtil::SaveRecord(manifestFile, Engine::Json::Write(byId, Engine::Json::Dialect::Wire));
}

Promise<DraftManager::Manifest> DraftManager::GetManifest(Component& listener) {
    DraftManager& self = Engine::Service<DraftManager>();
    self.FollowAccount();
    if (isSignedIn()) {
        const DateTime askedAt = Now();
        const std::filesystem::path account = self.manifestFile.dir;
        const auto answer = co_await GetLevelDrafts::SendRequest(listener);
        self.FollowAccount();
        if (self.manifestFile.dir == account) self.Merge(answer.drafts, askedAt);
    } else {
        co_await Engine::NextFrame();
    }
    co_return self.drafts;
}

void DraftManager::Merge(const std::vector<GetLevelDrafts::Draft>& listed, const DateTime& askedAt) {
    for (const GetLevelDrafts::Draft& theirs : listed) {
        if (Contains(deletedDrafts, theirs.id)) continue;
        auto found = std::ranges::find(drafts, theirs.id, &DraftMeta::id);
        if (found == drafts.end()) {
            found = drafts.insert(found, std::make_shared<DraftMeta>());
            (*found)->id = theirs.id;
        }
        DraftMeta& ours = **found;
        const DateTime modified = Utils::TimeUtil::ServerMillisToDateTime(theirs.modified);
        // The device's clock may be wrong; the last one is the server's.
        const bool isNewer = modified > ours.modified.ToUtc() || modified > ours.lastSynced;
        if (ours.hasUnsentEdits || !isNewer) continue;
        ours.name = theirs.name;
        ours.environment = LevelEnvironmentTypeMethods::Parse(theirs.environment);
        ours.targetBikeTier = theirs.targetBikeTier;
        ours.created = Utils::TimeUtil::MillisecondsToLocalDate(theirs.created);
        ours.modified = modified.ToLocal();
        ours.isUploaded = true;
    }
    if (askedAt > lastServerDeleteTime) deletedDrafts.clear();
    SaveManifest();
}

// --- Drafts

Promise<> DraftManager::Save(Draft draft, LevelData level) {
    FollowAccount();
    ++modifications;
    const std::string bytes = LevelDataFormat::Write(level);
    if (!Contains(drafts, draft)) drafts.push_back(draft);
    draft->hasUnsentEdits = true;
    Enqueue(draft);
    const std::vector saves{FileUtil::SaveRecord(draft->localPath(), bytes), SaveManifest()};
    co_await Engine::All(saves);
}

Promise<LevelData> DraftManager::Load(Draft draft) {
    const bool isServerFirst = draft->isUploaded && !draft->hasUnsentEdits && !IsFresh(*draft);
    const Promise<LevelData> first = isServerFirst ? LoadFromServer(draft) : LoadFromDevice(draft);
    try {
        co_return co_await first;
    } catch (const Engine::Rejection& rejection) {
        if (!draft->isUploaded) throw;
        Engine::Log::Warning("The draft " + draft->name +
                             " is not where it was looked for first: " + rejection.failure.message);
    }
    const Promise<LevelData> second = isServerFirst ? LoadFromDevice(draft) : LoadFromServer(draft);
    co_return co_await second;
}

Promise<LevelData> DraftManager::LoadFromDevice(Draft draft) {
    const std::string file = co_await ReadTrack(*this, draft->localPath());
    co_return LevelDataFormat::Read(std::make_shared<LevelMeta>(*draft), file);
}

Promise<LevelData> DraftManager::LoadFromServer(Draft draft) {
    const DownloadLevelDraft::Request wanted{.draftId = draft->id};
    const ZarvoNet::ZNFile file = co_await DownloadLevelDraft::SendRequest(*this, wanted);
    LevelData level = LevelDataFormat::Read(std::make_shared<LevelMeta>(*draft), file.data);
    // By now the player may have signed in to another account, or have saved the draft again.
    if (Contains(drafts, draft) && !draft->hasUnsentEdits) {
        draft->lastSynced = serverTime();
        FileUtil::SaveRecord(draft->localPath(), file.data);
        SaveManifest();
    }
    co_return level;
}

void DraftManager::Delete(const Draft& draft) {
    draft->isDeleted = true;
    Enqueue(draft);
    SaveManifest();
}

Promise<> DraftManager::Clone(Draft draft, std::string newName) {
    LevelData level = co_await Load(draft);
    co_await Save(NewCopy(newName, draft->environment), std::move(level));
}

Promise<> DraftManager::Clone(Component& listener, const std::shared_ptr<LevelMeta>& meta,
                              const std::string& newName) {
    return LevelManager::LoadLevelData(listener, meta).Then(*this, [=, this](const LevelData& level) {
        return Save(NewCopy(newName, meta->environment), LevelData::CloneForDraft(level));
    });
}

Promise<> DraftManager::Publish(Component& listener, const Draft& draft, const LevelData& level,
                                const std::string& name, int laps) {
    PublishLevel::Request request;
    request.name = name;
    request.laps = laps;
    request.environment = Engine::NameOf(draft->environment);
    request.environmentVariation = draft->environmentVariation;
    request.targetBikeTier = std::max(draft->targetBikeTier, 1);
    return PublishLevel::SendRequest(listener, request, {{"level", LevelDataFormat::Write(level)}})
        .Then([](const PublishLevel::Response& answer) { Engine::Log::Info("Success: " + answer.levelId); });
}

// --- What the server does not know yet

void DraftManager::OnFrame() {
    FollowAccount();
    if (!isEditorOpen && Utils::TimeUtil::IsOlderThanSeconds(lastRequestFailure, 30))
        SynchroniseNext([](const DraftMeta&) { return true; });
}

void DraftManager::ForceUpdate() {
    SynchroniseNext([](const DraftMeta& draft) { return !draft.isDeleted; });
}

void DraftManager::TellAllAgain() {
    FollowAccount();
    for (const Draft& draft : drafts) {
        if (draft->isDeleted || !draft->localPath().Exists()) continue;
        draft->hasUnsentEdits = true;
        Enqueue(draft);
    }
    SaveManifest();
}

void DraftManager::Enqueue(const Draft& draft) {
    if (!Contains(queue, draft)) queue.push_back(draft);
}

template <class Condition>
void DraftManager::SynchroniseNext(Condition condition) {
    if (request) return;
    const auto next = std::ranges::find_if(queue, [&](const Draft& draft) {
        const bool isServerConcerned = draft->isUploaded || !draft->isDeleted;
        return condition(*draft) && (isSignedIn() || !isServerConcerned);
    });
    if (next == queue.end()) return;
    const Draft draft = *next;
    queue.erase(next);
    CancelableRequest& host = CancelableRequest::Renew(*this, request);
    (draft->isDeleted ? DeleteEverywhere(host, draft) : Upload(host, draft))
        .Fail(host,
              [this, draft](const Engine::Failure& failure) {
                  Engine::Log::Warning("The server does not know the newest state of the draft " +
                                       draft->name + ": " + failure.message);
                  lastRequestFailure = Now();
                  Enqueue(draft);
              })
        .Finally(host, [&host] { host.CancelRequest(); });
}

Promise<> DraftManager::Upload(Component& host, Draft draft) {
    UploadLevelDraft::Request upload;
    if (draft->isUploaded) upload.draftId = draft->id;
    upload.name = draft->name;
    upload.environment = boost::algorithm::to_lower_copy(Engine::NameOf(draft->environment));
    upload.targetBikeTier = draft->targetBikeTier;
    upload.copyId = draft->filename;
    upload.lastSynced = Utils::TimeUtil::ToServerMillis(draft->lastSynced);
    const std::string file = co_await ReadTrack(host, draft->localPath());
    const std::vector<ZarvoNet::ZNFile> files{{"draft", file}};
    const auto answer = co_await UploadLevelDraft::SendRequest(host, upload, files);
    Engine::Log::Info("Uploaded draft " + upload.name);

    DraftManager& manager = Engine::Service<DraftManager>();
    // Both versions of what two devices have changed stay, each under its name.
    if (draft->name == upload.name && !answer.name.empty()) draft->name = answer.name;
    if (draft->id != answer.draftId) manager.TakeServerId(draft, answer.draftId);
    draft->lastSynced = serverTime();
    draft->hasUnsentEdits = Contains(manager.queue, draft);  // saved again in the meantime
    manager.SaveManifest();
}

// The server has the draft for the first time, or as another one than the version of another device.
void DraftManager::TakeServerId(const Draft& draft, const std::string& id) {
    // A list from the server may have named it before the answer to the upload did.
    std::erase_if(drafts, [&](const Draft& other) { return other != draft && other->id == id; });
    const Path before = draft->localPath();
    draft->id = id;
    draft->isUploaded = true;
    const Path after = draft->localPath();
    if (after.dir == before.dir) return;
    FileUtil::SaveRecord(after, before.ReadData());
    DeleteTrack(before);
}

Promise<> DraftManager::DeleteEverywhere(Component& host, Draft draft) {
    DraftManager& manager = Engine::Service<DraftManager>();
    if (draft->isUploaded) {
        const DeleteLevelDraft::Request deletion{.draftId = draft->id};
        co_await DeleteLevelDraft::SendRequest(host, deletion);
        manager.deletedDrafts.push_back(draft->id);
        manager.lastServerDeleteTime = Now();
    }
    std::erase(manager.drafts, draft);
    DeleteTrack(draft->localPath());
    manager.SaveManifest();
}
