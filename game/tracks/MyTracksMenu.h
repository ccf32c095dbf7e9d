#pragma once

#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "game/levels/DraftMeta.h"
#include "game/levels/LevelMeta.h"
#include "game/menus/Menu.h"
#include "game/menus/TabBar.h"

class MyTracksMenuDraftsTab;
class MyTracksMenuPublishedTab;

/// The player's drafts, what he has published, and the tracks of everybody; the way to the editor, too.
class MyTracksMenu : public Menu<MyTracksMenu> {
public:
    Engine::Ref<TabBar> tabs;
    Engine::Ref<MyTracksMenuDraftsTab> draftsTab;
    Engine::Ref<MyTracksMenuPublishedTab> publishedTab, allTab;
    Engine::Ref<Engine::InputField> filterInputField;  ///< leaves only the rows that have its words
    Engine::Ref<Engine::Text> slotsLabel;              ///< how many tracks the player may still publish

    // Whether the search leaves a track: each of its words stands in the track's name or in the builder's.
    bool FilterLevelMeta(const LevelMeta& meta) const { return FilterLevelMeta(meta.name, meta.creatorName); }
    bool FilterDraftMeta(const DraftMeta& meta) const;
    bool FilterLevelMeta(const std::string& trackName, const std::string& creatorName) const;

    bool showsWallet() const override { return true; }
    std::string localizedTitle() const override;
    void OnCreate() override;
    void BeforeEnter() override;

    void OnTabChanged(int tab);
    /// Brings the player's published tracks forward.
    void OnClickPublishedTab();
    void OnClickNewDraft();
    void OnSearch();

    ENGINE_DESCRIBE(MyTracksMenu, (Menu), tabs, draftsTab, publishedTab, allTab, filterInputField, slotsLabel,
                    OnTabChanged, OnClickNewDraft, OnSearch)
};
