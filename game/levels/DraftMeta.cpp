/*
 * Makes new drafts and derives a draft's file path, shown name and local times from its fields.
 */
#include "game/levels/DraftMeta.h"

#include "engine/core/Application.h"
#include "engine/data/Localisation.h"
#include "engine/data/Unicode.h"
#include "game/backend/GamePaths.h"
#include "game/foundation/PathUtil.h"
#include "game/foundation/RandomExt.h"

using Engine::DateTime;

std::shared_ptr<DraftMeta> DraftMeta::New() {
    const auto draft = std::make_shared<DraftMeta>();
    draft->created = Engine::Application::Current().clock.utcNow().ToLocal();
    draft->environmentVariation = "default";
    return draft;
}

std::string DraftMeta::NewId() {
    std::string id = RandomExt::Digits(32);  // else two fast runs would give two drafts one file
    // Each position counts the hyphens already put in, so they go in from left to right: groups of
    // 8, 4, 4, 4 and 12 digits.
    for (const size_t hyphen : {8, 13, 18, 23}) id.insert(hyphen, 1, '-');
    return id;
}

Utils::Path DraftMeta::localPath() const {
    // The folder follows isUploaded, so changing that flag without moving the file loses the
    // track.
    const Utils::Path folder = isUploaded ? GamePaths::cachedLevelDrafts() : GamePaths::newLevelDrafts();
    return folder.WithFileName(Utils::PathUtil::FileNameOf(filename));
}

bool DraftMeta::isUnnamed() const {
    return name == unnamedTrack || Engine::CountCharacters(name) < 4;
}

std::string DraftMeta::shownName() const {
    return name == unnamedTrack ? Engine::Localisation::Text("Menus/MyTracksMenu/Unnamed") : name;
}

void DraftMeta::OnRead() {
    // lastSynced is left out, as it goes by the server's clock.
    for (DateTime* time : {&created, &modified})
        if (time->kind == DateTime::Kind::Utc) *time = time->ToLocal();
}
