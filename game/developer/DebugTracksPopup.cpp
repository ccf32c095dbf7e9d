/*
 * Fetches the level ids of one pack, then the metas of those ids, and adds a row for each level
 * whose meta was found; a click on it starts a race there. Init starts this chain and takes every
 * failure of it in one place, where the popup gives way to an error popup.
 */
#include "game/developer/DebugTracksPopup.h"

#include "engine/core/Log.h"
#include "engine/data/Type.h"
#include "engine/ui/RichText.h"
#include "game/backend/api/Tracks.h"
#include "game/levels/LevelManager.h"
#include "game/levels/LevelMeta.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/tracks/UserTrackMode.h"

using namespace Engine;
using ZarvoNet::API::Qrux::GetLevelPack;

ENGINE_TYPE(DebugTracksPopup)

Promise<std::vector<std::string>> DebugTracksPopup::DownloadDebugLevelPack(Component& listener,
                                                                           std::string packId) {
    const GetLevelPack::Request request{.packId = packId};
    const auto answer = co_await GetLevelPack::SendRequest(listener, request);
    if (answer.levelIds.empty())
        throw std::runtime_error("Response did not contain any levelIds for packId " + packId);
    co_return answer.levelIds;
}

void DebugTracksPopup::Init(std::string packId) {
    Load(std::move(packId)).Fail(*this, [this](const Failure& failure) {
        Log::Error(failure.message);
        Close();
        GenericErrorPopup::Open()->Init("NO TRACKS", failure.message);
    });
}

Promise<> DebugTracksPopup::Load(std::string packId) {
    const auto ids = co_await DownloadDebugLevelPack(*this, packId);
    const auto metas = co_await LevelManager::LoadLevelMetas(*this, ids);
    for (const std::string& id : ids) {
        const auto found = metas.find(id);
        // An id without a meta gets no row. The loop goes over the ids, so the rows keep the
        // pack's order.
        if (found == metas.end()) continue;
        const LevelManager::Meta& meta = found->second;
        // The row holds its own copy of the meta, since the map is gone once Load ends.
        tracks->AddAction("", RichText::Literal(meta->name), [meta] { UserTrackMode::StartRace(meta); });
    }
}
