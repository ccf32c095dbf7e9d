#include "game/foundation/SceneSingleton.h"

#include <gtest/gtest.h>

namespace {

struct Service : Utils::SceneSingleton<Service> {
    int initialisations = 0;

protected:
    void Init() override { ++initialisations; }
};

}  // namespace

TEST(SceneSingletonTest, ThereIsOneAndItIsMadeWhenSomebodyAsks) {
    const Engine::Application application;
    EXPECT_FALSE(Service::hasInstance());
    EXPECT_EQ(Service::weakInstance(), nullptr);

    Service& first = Service::instance();
    EXPECT_EQ(first.initialisations, 1);
    Service& second = Engine::SceneObject::Create("second").Add<Service>();
    EXPECT_EQ(&Service::instance(), &first);
    EXPECT_EQ(second.initialisations, 0);

    first.object().RemoveNow();
    EXPECT_FALSE(Service::hasInstance());
    EXPECT_EQ(&Service::instance(), &second);
    EXPECT_EQ(second.initialisations, 1);
}
