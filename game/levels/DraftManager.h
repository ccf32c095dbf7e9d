#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "game/backend/CancelableRequest.h"
#include "game/backend/GamePaths.h"
#include "game/backend/api/Tracks.h"
#include "game/levels/DraftMeta.h"
#include "game/levels/LevelData.h"

#include <deque>

/// Keeps the drafts of the player who is signed in. They are saved on the device first; in the background,
/// one after the other, the server learns what has changed. Until it has, the device's file is the draft, and
/// nothing that the server sends replaces it.
class DraftManager : public Engine::Component {
public:
    using Draft = std::shared_ptr<DraftMeta>;
    using Manifest = std::vector<Draft>;

    /// All drafts, the oldest first. Those that are deleted go when the server has deleted them, too.
    const Manifest& manifest() const { return drafts; }
    /// How many saves have been started in this run. Who shows drafts looks whether it has grown.
    int modificationCount() const { return modifications; }
    /// The editor sets this as long as it is open; the server then learns nothing new but by ForceUpdate.
    bool isEditorOpen = false;

    /// The drafts, together with those that the server knows from other devices. Rejected when it does not
    /// answer; without an account there is no need to ask it.
    static Engine::Promise<Manifest> GetManifest(Engine::Component& listener);

    /// Keeps a new draft, or a new edit of one. Whoever edits it sets its name and times before. The promise
    /// is resolved when the device has it.
    Engine::Promise<> Save(Draft draft, LevelData level);
    /// The newest edit of a draft, from this device or the server.
    Engine::Promise<LevelData> Load(Draft draft);
    void Delete(const Draft& draft);

    /// Makes a new draft from another one, or from a published level without its runs.
    Engine::Promise<> Clone(Draft draft, std::string newName);
    Engine::Promise<> Clone(Engine::Component& listener, const std::shared_ptr<LevelMeta>& meta,
                            const std::string& newName);

    /// Publishes the track as a level. The draft stays as it is.
    static Engine::Promise<> Publish(Engine::Component& listener, const Draft& draft, const LevelData& level,
                                     const std::string& name, int laps);

    /// The server has lost the drafts, so those that this device has go there again.
    void TellAllAgain();
    /// Sends the draft that has waited longest, now.
    void ForceUpdate();

    void OnCreate() override { LoadManifest(); }
    void OnFrame() override;

private:
    Engine::Promise<> SaveCopy(Draft copy, LevelData level);
    void FollowAccount();
    void LoadManifest();
    Engine::Promise<> SaveManifest() const;
    void Merge(const std::vector<ZarvoNet::API::Qrux::GetLevelDrafts::Draft>& listed);
    bool IsDeleted(const ZarvoNet::API::Qrux::GetLevelDrafts::Draft& listed);

    Engine::Promise<LevelData> LoadFromDevice(Draft draft);
    Engine::Promise<LevelData> LoadFromServer(Draft draft);

    void TellAgain(const Draft& draft);
    void Enqueue(const Draft& draft);
    template <class Condition>
    void SynchroniseNext(Condition condition);
    // These belong to the request's host, so that they end with it.
    static Engine::Promise<> Upload(Engine::Component& host, Draft draft);
    static Engine::Promise<> DeleteEverywhere(Engine::Component& host, Draft draft);
    void TakeServerId(const Draft& draft, const std::string& id);
    void Rename(const Draft& draft, const std::string& id, bool isUploaded);

    Utils::Path manifestFile = GamePaths::levelDraftManifest();  ///< of the account whose drafts these are
    Manifest drafts;
    Manifest deletedDrafts;   ///< another server, or this one on an earlier day, may still have them
    std::deque<Draft> queue;  ///< what the server does not know yet; the next one first
    Engine::Ref<CancelableRequest> request;  ///< hosts what is being sent; none while nothing is
    Engine::DateTime lastRequestFailure;     ///< in UTC
    int modifications = 0;
};
