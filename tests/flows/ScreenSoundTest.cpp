/*
 * Checks which sound follows when a popup opens or the player presses something. Heard names the
 * clips that play and then stops the effects, so each call tells only what has begun since the one
 * before.
 */
#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/data/Template.h"
#include "engine/input/Keys.h"
#include "engine/sound/AudioSource.h"
#include "game/menus/GenericErrorPopup.h"
#include "game/services/Audio.h"
#include "tests/flows/Hand.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

/// The sounds that play, but for music.
std::string Heard() {
    // A space follows each name, so two sounds at once would read "error click " and fail the
    // exact comparison.
    std::string names;
    ForEachInScenes<AudioSource>([&](const AudioSource& source) {
        if (source.isPlaying()) names += source.clip->name + " ";
    });
    Service<Audio>().StopAllSoundEffects();
    return names;
}

}  // namespace

TEST(ScreenSounds, TellWhatThePlayerDoes) {
    Application application;
    Service<Audio>();
    const auto open = [&] {
        GenericErrorPopup::Open()->Init("No", "It did not work");
        application.RunFor(0.3);
    };
    open();
    EXPECT_EQ(Heard(), "error ");
    application.RunFor(0.3);  // nobody has asked for it
    Hand::ClickText("OK");
    EXPECT_EQ(Heard(), "confirm ");
    open();
    // Throws away the popup's own "error ", which could otherwise still play beside "back ".
    Heard();
    application.RunFor(0.3);
    Keys::Press(Key::Escape);
    application.RunFor(0.1);
    EXPECT_EQ(Heard(), "back ");

    Resources::Load<Template>("Scenes/Gallery")->Instantiate();
    application.RunFor(0.2);
    Hand::Click("Normal/Toggle");
    EXPECT_EQ(Heard(), "click ");

    // Muted, even the popup that gave "error " before has to stay silent.
    Service<Audio>().SetMuted(true);
    open();
    EXPECT_EQ(Heard(), "");
}
