#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/data/Template.h"
#include "engine/sound/MusicPlayer.h"
#include "engine/ui/GridScroller.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"

/// Shows what screens are made of, on several pages.
class Gallery : public Engine::Component {
public:
    std::vector<std::string> pages;  ///< templates
    int page = 0;                    ///< the one that is shown

    void OnFirstFrame() override;
    void OnClickNext() { Turn(1); }
    void OnClickBack() { Turn(-1); }

    ENGINE_DESCRIBE(Gallery, (Engine::Component), pages, page, OnClickNext, OnClickBack)

private:
    void Turn(int step);

    Engine::Ref<Engine::SceneObject> shown;
};

/// The two buttons on each page that turn it.
class GalleryTurner : public Engine::Component {
public:
    void OnClickNext();
    void OnClickBack();

    ENGINE_DESCRIBE(GalleryTurner, (Engine::Component), OnClickNext, OnClickBack)
};

/// The controls in every state: those in the middle column are held down, as if by a finger.
class GalleryControls : public Engine::Component {
public:
    std::vector<Engine::Ref<Engine::Control>> held;
    Engine::Ref<Engine::Slider> music, effects;
    Engine::Ref<Engine::Text> musicValue, effectsValue;

    void OnFirstFrame() override;
    void OnFrame() override;

    ENGINE_DESCRIBE(GalleryControls, (Engine::Component), held, music, effects, musicValue, effectsValue)
};

/// Texts that change, a long list, pictures that fill.
class GalleryTexts : public Engine::Component, public Engine::GridScroller::Source {
public:
    Engine::Ref<Engine::Text> clock, name;
    Engine::Ref<Engine::Picture> timer;
    Engine::Ref<Engine::GridScroller> list;
    std::shared_ptr<Engine::Template> row;

    void OnFirstFrame() override;
    void OnFrame() override;
    int GetNumberOfCells(Engine::GridScroller&) override { return 1000; }
    float GetCellViewSize(Engine::GridScroller&, int) override { return 48; }
    Engine::CellView& GetCellView(Engine::GridScroller& scroller, int dataIndex) override;

    ENGINE_DESCRIBE(GalleryTexts, (Engine::Component), clock, name, timer, list, row)
};

/// Music with fades, and a video.
class GalleryMusic : public Engine::Component {
public:
    Engine::Ref<Engine::MusicPlayer> player;
    Engine::Ref<Engine::Text> song;

    void OnFrame() override;
    void OnClickMenu() { player->SetPlaylist("menu_playlist"); }
    void OnClickRace() { player->SetPlaylist("race_playlist"); }
    void OnClickVideo();
    void OnChangeVolume(float volume) { player->SetVolume(volume, 0.5f); }

    ENGINE_DESCRIBE(GalleryMusic, (Engine::Component), player, song, OnClickMenu, OnClickRace, OnClickVideo,
                    OnChangeVolume)
};
