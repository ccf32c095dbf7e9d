#include "game/levels/DraftManager.h"

#include "engine/core/Application.h"
#include "engine/data/JsonText.h"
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
using Quorvex::Net::ResponseStatus;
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
           draft.modified.ToUtc() <= draft.lastSynced &&
           (draft.serverVersions.empty() || DraftVersions::Leads(draft.serverVersions, draft.versions));
}

// Whether the server has a version that is not, nor led to, the one of this device. Older servers tell
// nothing but the time, and files keep whole seconds of it.
bool IsNewer(const GetLevelDrafts::Draft& theirs, const DraftMeta& ours) {
    if (!theirs.versions.empty() && !ours.versions.empty())
        return !DraftVersions::Leads(theirs.versions, ours.versions);
    return Utils::TimeUtil::ServerMillisToDateTime(theirs.modified) >
           ours.lastSynced + Engine::TimeSpan::Seconds(1);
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

bool HasFile(const DraftMeta& draft) {
    return std::ranges::any_of(FileUtil::VersionsOf(draft.localPath()), &Path::Exists);
}

void DeleteTrack(const Path& file) {
    for (const Path& version : FileUtil::VersionsOf(file)) version.Delete();
}

// The draft gets a new edit. Only those that others may have got need to be known later.
void AddVersion(DraftMeta& draft, std::string_view file) {
    if (draft.versions.empty()) {
        if (draft.isUploaded) return;  // an older game kept it, and knew nothing of where it came from
        draft.versions = {draft.id};
    }
    if (draft.isVersionNew) draft.versions.pop_back();
    DraftVersions::Add(draft.versions, file);
    draft.isVersionNew = true;
}

// Older games did not name versions.
void NameVersion(DraftMeta& draft) {
    const bool isKnown = !draft.isUploaded || !draft.hasUnsentEdits;
    if (!draft.versions.empty() || !isKnown || !draft.localPath().Exists()) return;
    try {
        draft.versions = DraftVersions::UpTo({draft.id}, draft.localPath().ReadData());
    } catch (const std::exception& error) {
        Engine::Log::Exception(error);  // who loads it is told
    }
}

// The game could end when it had moved the file of a draft and not yet told so in its list, or, on a full
// disk, the other way round.
void FindMovedTrack(DraftMeta& draft) {
    if (draft.isDeleted || HasFile(draft)) return;
    DraftMeta moved = draft;
    moved.isUploaded = !draft.isUploaded;
    if (!HasFile(moved)) return;
    if (draft.isUploaded) {
        draft.id = draft.filename;
        draft.isUploaded = false;
        return;
    }
    const auto files = FileUtil::VersionsOf(moved.localPath()),
               places = FileUtil::VersionsOf(draft.localPath());
    for (const size_t version : {0, 1}) FileUtil::SafeMoveFile(files[version], places[version]);
}

DraftsById ReadManifest(const Path& file) {
    for (const Path& version : FileUtil::VersionsOf(file)) {
        if (!version.Exists()) continue;
        try {
            // Each is read alone: JSON has no lists as long as all versions of many drafts.
            const auto texts =
                Engine::Json::Read<Engine::OrderedMap<std::string, Engine::JsonText>>(version.ReadData());
            DraftsById drafts;
            for (const auto& [id, draft] : texts) drafts[id] = Engine::Json::Read<DraftMeta>(draft.text);
            return drafts;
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
    lastRequestFailure = {};
    LoadManifest();
}

void DraftManager::LoadManifest() {
    const Manifest before = std::exchange(drafts, {});
    queue.clear();
    deletedDrafts.clear();
    for (auto& [id, draft] : ReadManifest(manifestFile)) {
        if (draft.isDeleted && !draft.isUploaded && !draft.localPath().Exists()) {
            deletedDrafts.push_back(std::make_shared<DraftMeta>(draft));
            continue;
        }
        FindMovedTrack(draft);
        NameVersion(draft);
        // What a player did before he signed in moves into his account. Who shows or edits it goes on.
        const auto same = std::ranges::find(before, draft.filename, &DraftMeta::filename);
        drafts.push_back(same == before.end() ? std::make_shared<DraftMeta>(draft) : *same);
    }
    for (const Draft& draft : drafts)
        if (draft->isDeleted || draft->hasUnsentEdits || !draft->isUploaded) Enqueue(draft);
}

Promise<> DraftManager::SaveManifest() const {
    DraftsById byId;
    // Another draft may have the id of a deleted one now, as on another server.
    for (const Draft& draft : deletedDrafts) byId[draft->filename] = *draft;
    for (const Draft& draft : drafts) byId[draft->id] = *draft;
    return FileUtil::SaveRecord(manifestFile, Engine::Json::Write(byId, Engine::Json::Dialect::Wire));
}

Promise<DraftManager::Manifest> DraftManager::GetManifest(Component& listener) {
    DraftManager& self = Engine::Service<DraftManager>();
    self.FollowAccount();
    if (isSignedIn()) {
        const std::filesystem::path account = self.manifestFile.dir;
        const auto answer = co_await GetLevelDrafts::SendRequest(listener);
        self.FollowAccount();
        if (self.manifestFile.dir == account) self.Merge(answer.drafts);
    } else {
        co_await Engine::NextFrame();
    }
    co_return self.drafts;
}

void DraftManager::Merge(const std::vector<GetLevelDrafts::Draft>& listed) {
    // One that has been sent, but whose answer was lost, goes by the device's own id until it is sent again.
    const auto isOnItsWay = [&](const GetLevelDrafts::Draft& theirs) {
        return std::ranges::any_of(drafts, [&](const Draft& ours) {
            return (ours->hasUnsentEdits || !ours->isUploaded) &&
                   DraftVersions::AreRelated(theirs.versions, ours->versions) &&
                   (DraftVersions::Leads(theirs.versions, ours->versions) ||
                    DraftVersions::Leads(ours->versions, theirs.versions));
        });
    };
    for (const GetLevelDrafts::Draft& theirs : listed) {
        auto found = std::ranges::find(drafts, theirs.id, &DraftMeta::id);
        // Without a file it may be another one, which another server has listed under the same id.
        const bool isHere = found != drafts.end() && ((*found)->isDeleted || HasFile(**found));
        if (!isHere && IsDeleted(theirs)) continue;
        if (found == drafts.end()) {
            if (isOnItsWay(theirs)) continue;
            found = drafts.insert(drafts.end(), std::make_shared<DraftMeta>());
            (*found)->id = theirs.id;
        }
        DraftMeta& ours = **found;
        if (!theirs.versions.empty()) ours.serverVersions = theirs.versions;
        if (ours.hasUnsentEdits) {
            if (ours.isDeleted || !DraftVersions::Leads(ours.versions, theirs.versions)) continue;
            ours.hasUnsentEdits = false;  // it was only to be told again
            std::erase(queue, *found);
        }
        if (!IsNewer(theirs, ours)) {
            // The server does not know what this device has, as when it was put back to an earlier day.
            const bool isBehind = !theirs.versions.empty() && !ours.versions.empty() &&
                                  !DraftVersions::Leads(ours.versions, theirs.versions);
            if (isBehind && ours.localPath().Exists()) TellAgain(*found);
            continue;
        }
        ours.name = theirs.name;
        ours.environment = LevelEnvironmentTypeMethods::Parse(theirs.environment);
        ours.targetBikeTier = theirs.targetBikeTier;
        ours.created = Utils::TimeUtil::MillisecondsToLocalDate(theirs.created);
        ours.modified =
            Utils::TimeUtil::MillisecondsToLocalDate(theirs.edited > 0 ? theirs.edited : theirs.modified);
        ours.isUploaded = true;
    }
    // Of a draft that is neither here nor there, only the name is left.
    std::erase_if(drafts, [&](const Draft& ours) {
        return ours->isUploaded && !ours->isDeleted && !HasFile(*ours) &&
               std::ranges::find(listed, ours->id, &GetLevelDrafts::Draft::id) == listed.end();
    });
    SaveManifest();
}

// Whether the player has deleted a draft that the server still has, as after a visit to another one. Then it
// is told again, unless another device has changed the draft since.
bool DraftManager::IsDeleted(const GetLevelDrafts::Draft& listed) {
    const auto found = std::ranges::find_if(deletedDrafts, [&](const Draft& draft) {
        if (listed.versions.empty() || draft->versions.empty())
            return draft->id == listed.id && !IsNewer(listed, *draft);
        return DraftVersions::AreRelated(listed.versions, draft->versions) &&
               DraftVersions::Leads(listed.versions, draft->versions);
    });
    if (found == deletedDrafts.end()) return false;
    const Draft draft = *found;
    deletedDrafts.erase(found);
    draft->id = listed.id;
    draft->isUploaded = true;
    std::erase_if(drafts, [&](const Draft& other) { return other->id == listed.id; });
    drafts.push_back(draft);
    Enqueue(draft);
    return true;
}

// --- Drafts

Promise<> DraftManager::Save(Draft draft, LevelData level) {
    FollowAccount();
    ++modifications;
    const std::string bytes = LevelDataFormat::Write(level);
    if (!Contains(drafts, draft)) {
        // Another one may have taken its place while it was opened. The server tells whose version it is.
        if (std::ranges::find(drafts, draft->id, &DraftMeta::id) != drafts.end())
            Rename(draft, draft->filename, false);
        drafts.push_back(draft);
    }
    AddVersion(*draft, bytes);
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
        const auto* answer = rejection.failure.As<ZarvoNet::RequestFailure>();
        const bool isElsewhere = answer && !answer->isRefusal() && !HasFile(*draft);
        if (!draft->isUploaded || isElsewhere) throw;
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
    const DraftVersions::Names before = draft->versions;
    const ZarvoNet::ZNFile file = co_await DownloadLevelDraft::SendRequest(*this, wanted);
    LevelData level = LevelDataFormat::Read(std::make_shared<LevelMeta>(*draft), file.data);
    if (!draft->serverVersions.empty() && !DraftVersions::IsNewest(draft->serverVersions, file.data)) {
        // This device has not heard of it, nor of those that may have come before it.
        const std::vector news{GetManifest(*this)};
        co_await Engine::AllSettled(news);
    }
    // By now the player may have signed in to another account, or have saved the draft again. That it is to
    // be told again changes nothing. Where an older game kept it, only its edits tell.
    const bool isSaved = before.empty() ? draft->hasUnsentEdits : draft->versions != before;
    if (!Contains(drafts, draft) || isSaved) co_return level;
    DraftVersions::Names versions = draft->serverVersions.empty() ? draft->versions : draft->serverVersions;
    if (versions.empty()) versions = {draft->id};
    versions = DraftVersions::UpTo(std::move(versions), file.data);
    if (draft->localPath().Exists() && !draft->versions.empty() &&
        !DraftVersions::Leads(draft->versions, versions)) {
        // The server does not know what this device has, as when it was put back to an earlier day.
        TellAgain(draft);
        SaveManifest();
        co_return co_await LoadFromDevice(draft);
    }
    draft->versions = draft->serverVersions = std::move(versions);
    draft->lastSynced = serverTime();
    FileUtil::SaveRecord(draft->localPath(), file.data);
    SaveManifest();
    co_return level;
}

void DraftManager::Delete(const Draft& draft) {
    draft->isDeleted = true;
    // He means what he is shown: the device's own edit, or else the newest one that he has heard of.
    if (!draft->hasUnsentEdits)
        draft->versions.insert(draft->versions.end(), draft->serverVersions.begin(),
                               draft->serverVersions.end());
    Enqueue(draft);
    SaveManifest();
}

Promise<> DraftManager::Clone(Draft draft, std::string newName) {
    LevelData level = co_await Load(draft);
    co_await SaveCopy(NewCopy(newName, draft->environment), std::move(level));
}

Promise<> DraftManager::Clone(Component& listener, const std::shared_ptr<LevelMeta>& meta,
                              const std::string& newName) {
    return LevelManager::LoadLevelData(listener, meta).Then(*this, [=, this](const LevelData& level) {
        return SaveCopy(NewCopy(newName, meta->environment), LevelData::CloneForDraft(level));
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

// Whoever is told that he has no copy gets none later either, neither from this device nor from the server.
Promise<> DraftManager::SaveCopy(Draft copy, LevelData level) {
    const Promise<> saved = Save(copy, std::move(level));
    try {
        co_await saved;
    } catch (const Engine::Rejection&) {
        Delete(copy);
        throw;
    }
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
    for (const Draft& draft : drafts)
        if (!draft->isDeleted && draft->localPath().Exists()) TellAgain(draft);
    SaveManifest();
}

void DraftManager::TellAgain(const Draft& draft) {
    draft->hasUnsentEdits = true;
    Enqueue(draft);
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
                  // The player has come to another account on the same server, and needs his own one there.
                  const auto* refusal = failure.As<ZarvoNet::RequestFailure>();
                  const bool isForeign = refusal && refusal->status == ResponseStatus::BELONGS_TO_OTHER_USER;
                  if (isForeign && draft->isUploaded)
                      Rename(draft, draft->filename, false);
                  else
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
    upload.created = Utils::TimeUtil::ToServerMillis(draft->created.ToUtc());
    upload.edited = Utils::TimeUtil::ToServerMillis(draft->modified.ToUtc());
    upload.versions = draft->versions;  // before the file is read: one that is newer is sent again
    draft->isVersionNew = false;
    const std::string file = co_await ReadTrack(host, draft->localPath());
    const std::vector<ZarvoNet::ZNFile> files{{"draft", file}};
    const auto answer = co_await UploadLevelDraft::SendRequest(host, upload, files);
    Engine::Log::Info("Uploaded draft " + upload.name);

    DraftManager& manager = Engine::Service<DraftManager>();
    // Both versions of what two devices have changed stay, each under its name.
    if (draft->name == upload.name && !answer.name.empty()) draft->name = answer.name;
    if (draft->id != answer.draftId) manager.TakeServerId(draft, answer.draftId);
    draft->hasUnsentEdits = Contains(manager.queue, draft);  // saved again in the meantime
    draft->serverVersions = answer.versions.empty() ? upload.versions : answer.versions;
    if (draft->versions.empty() && !draft->hasUnsentEdits) draft->versions = draft->serverVersions;
    // The server may have a newer one, which is to be loaded then.
    const bool hasNewest =
        draft->serverVersions.empty() || DraftVersions::Leads(draft->serverVersions, draft->versions);
    draft->lastSynced = hasNewest ? serverTime() : DateTime();
    manager.SaveManifest();
}

// The server has the draft for the first time, or as another one than the version of another device.
void DraftManager::TakeServerId(const Draft& draft, const std::string& id) {
    // There may be one of this id already, as when a list from the server has named it before the answer did.
    const auto other =
        std::ranges::find_if(drafts, [&](const Draft& each) { return each != draft && each->id == id; });
    if (other != drafts.end()) {
        if ((*other)->hasUnsentEdits)
            Rename(*other, (*other)->filename, false);  // the server tells whose version that is
        else
            drafts.erase(other);
    }
    Rename(draft, id, true);
}

void DraftManager::Rename(const Draft& draft, const std::string& id, bool isUploaded) {
    const Path before = draft->localPath();
    draft->id = id;
    draft->isUploaded = isUploaded;
    SaveManifest();  // it tells where the file is
    const Path after = draft->localPath();
    if (after.dir == before.dir || !before.Exists()) return;
    FileUtil::SaveRecord(after, before.ReadData());
    DeleteTrack(before);
}

Promise<> DraftManager::DeleteEverywhere(Component& host, Draft draft) {
    DraftManager& manager = Engine::Service<DraftManager>();
    if (draft->isUploaded) {
        const DeleteLevelDraft::Request deletion{.draftId = draft->id, .versions = draft->versions};
        co_await DeleteLevelDraft::SendRequest(host, deletion);
    }
    std::erase(manager.drafts, draft);
    DeleteTrack(draft->localPath());
    draft->isUploaded = false;
    draft->lastSynced = serverTime();
    constexpr size_t most = 200;
    if (manager.deletedDrafts.size() == most) manager.deletedDrafts.erase(manager.deletedDrafts.begin());
    manager.deletedDrafts.push_back(draft);
    manager.SaveManifest();
}
