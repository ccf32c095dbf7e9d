#pragma once

#include "engine/ui/LocalisedText.h"
#include "engine/ui/Text.h"
#include "game/hub/HUDProfilePlayer.h"
#include "game/hub/HUDProfileTracks.h"
#include "game/menus/Menu.h"
#include "game/menus/ProfilePicture.h"
#include "game/menus/TabBar.h"

#include <string>
#include <vector>

/// A rider's profile: what he has done, and the tracks that he has built.
class HUDProfile : public Menu<HUDProfile> {
public:
    Engine::Ref<TabBar> tabs;
    /// The player, trophies, achievements, activity, friends, tracks. The three before the last have nothing
    /// to tell yet.
    std::vector<Engine::Ref<Engine::SceneObject>> panels;
    Engine::Ref<Engine::Text> username;
    Engine::Ref<ProfilePicture> picture;
    /// One of them shows: nobody knows those of others.
    Engine::Ref<Engine::SceneObject> ownTrophies, noTrophies;
    Engine::Ref<Engine::Text> trophies;
    Engine::Ref<Engine::LocalisedText> league;
    Engine::Ref<HUDProfilePlayer> player;
    Engine::Ref<HUDProfileTracks> tracks;

    /// Of another player, or with an empty id the player's own.
    void Setup(const std::string& userId);
    void OnChangeTab(int tab);

    std::string localizedTitle() const override;
    bool showsWallet() const override { return true; }

    ENGINE_DESCRIBE(HUDProfile, (Menu), tabs, panels, username, picture, ownTrophies, noTrophies, trophies,
                    league, player, tracks, OnChangeTab)
};
