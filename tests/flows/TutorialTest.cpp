#include "engine/core/Scene.h"
#include "engine/draw/Screen.h"
#include "engine/input/Keys.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/UserDataManager.h"
#include "game/backend/records/Onboarding.h"
#include "game/menus/career/EndRaceMenu.h"
#include "game/menus/hub/MainMenu.h"
#include "game/menus/onboarding/Overlay.h"
#include "game/race/career/CareerMode.h"
#include "game/services/GameABTests.h"
#include "game/shell/EntryPoint.h"
#include "server/Server.h"
#include "tests/TemporaryFolder.h"
#include "tests/flows/Hand.h"
#include "tests/flows/RunUntil.h"

#include <fstream>
#include <optional>

#include <gtest/gtest.h>

using namespace Engine;
using Onboarding::Overlay;

namespace {

const auto& Steps() {
    return UserDataManager::Get<ZarvoNet::Qrux::UserData::Onboarding>().data.career;
}

// Somebody who reads nothing: he holds the throttle in races, and presses what the crew chief points at.
struct TutorialFlow : testing::Test {
    const TemporaryFolder folder;
    std::optional<BackEnd::Server> server;
    std::optional<Application> application;

    void Begin() {
        application.reset();
        application.emplace(Application::Options{.dataFolder = folder.path});
        application->preferences.SetInt("AgreedToTOS", 1);
        ZarvoNet::GlobalSettings::Current().serverUrl = server ? server->url() : "http://127.0.0.1:1/";
        SceneObject::Create("EntryPoint").Add<EntryPoint>();
        RunUntil([] { return Menu<>::current(); });
    }
    static bool isRacing() {
        const auto* race = FindInScenes<CareerMode>();
        return race && race->gameCore.isLoaded && !dynamic_cast<EndRaceMenu*>(Menu<>::current());
    }
    /// One press, or a race. Says what he pressed; nothing when he does not know what to do.
    std::string Act() {
        if (Overlay::hasInstance() && Overlay::instance().button->isActive()) {
            Hand::Click(Overlay::instance().button->object());
            application->RunFor(1);
            return "NEXT";
        }
        if (isRacing()) {
            Keys::Press(Key::Up);
            for (int i = 0; i < 60 * 60 && isRacing(); ++i) application->RunFrame();
            Keys::Release(Key::Up);
            application->RunFor(2);
            return "race";
        }
        SceneObject* target = Overlay::hasInstance() ? Overlay::instance().target() : nullptr;
        if (!target) return "";
        const std::string name = target->name;
        Hand::Click(*target);
        application->RunFor(2);
        return name;
    }
    std::vector<std::string> FollowTheChief(const std::function<bool()>& isDone) {
        std::vector<std::string> actions;
        while (!isDone() && actions.size() < (std::getenv("PICTURES") ? 20u : 60u)) {
            std::string action = Act();
            if (const char* pictures = std::getenv("PICTURES")) {
                application->RunFor(0.5);
                std::ofstream(std::string(pictures) + "/" + std::to_string(actions.size()) + ".png",
                              std::ios::binary)
                    << Screen::Capture().ToPng();
            }
            if (action.empty()) application->RunFor(1);
            actions.push_back(std::move(action));
        }
        return actions;
    }
};

}  // namespace

TEST_F(TutorialFlow, LeadsWhoeverFollowsTheArrowsToTheThirdTrack) {
    server.emplace(BackEnd::Server::Options{.dataFolder = folder.path / "server"});
    Begin();
    const auto actions = FollowTheChief([] { return Steps().hasExplainedTrackChallenges && isRacing(); });
    EXPECT_TRUE(Steps().hasExplainedTrackChallenges) << testing::PrintToString(actions);
    ADD_FAILURE() << testing::PrintToString(actions);
}
