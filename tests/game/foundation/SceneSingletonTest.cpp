#include "engine/data/Type.h"
#include "game/foundation/AssetSingleton.h"
#include "game/foundation/SceneSingleton.h"
#include "tests/engine/data/AssetsTest.h"

struct Palette : AssetSingleton<Palette> {
    static constexpr std::string_view assetFiles = "palettes/*.txt";
    static std::shared_ptr<Palette> LoadAsset(const std::string&) { return std::make_shared<Palette>(); }
};

namespace {

struct Service : Utils::SceneSingleton<Service> {
    int initialisations = 0;

protected:
    void Init() override { ++initialisations; }
};

struct TemplateService : Utils::SceneSingleton<TemplateService> {
    static constexpr std::string_view templatePath = "Services/Service";
    int volume = 0;
    int initialisations = 0;
    ENGINE_DESCRIBE(TemplateService, (SceneSingleton), volume)

protected:
    void Init() override { ++initialisations; }
};
ENGINE_TYPE(TemplateService)

using SceneSingletonTest = AssetsTest;

}  // namespace

TEST_F(SceneSingletonTest, ThereIsOneAndItIsMadeWhenSomebodyAsks) {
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

TEST_F(SceneSingletonTest, ATemplateMakesTheOneThatNamesIt) {
    EXPECT_THROW(TemplateService::instance(), Engine::EmptyReference);  // until there is one
    Write("templates/Services/Service.xml", "<Object><TemplateService volume='7'/></Object>");
    EXPECT_EQ(TemplateService::instance().volume, 7);
    EXPECT_EQ(TemplateService::instance().initialisations, 1);
}

TEST_F(SceneSingletonTest, AnAssetOfWhichThereIsOneIsFoundByItsClass) {
    EXPECT_EQ(Palette::Instance(), nullptr);
    Write("palettes/Palette.txt", "");
    EXPECT_NE(Palette::Instance(), nullptr);
}
