#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "game/backend/Credential.h"
#include "game/backend/GamePaths.h"
#include "tests/TemporaryFolder.h"

#include <gtest/gtest.h>

using namespace ZarvoNet;

namespace {

class CredentialTest : public testing::Test {
protected:
    Engine::Promise<Credential> Load() {
        const auto loaded = Credential::Load(application.helper());
        application.RunFor(0.1);
        return loaded;
    }

    const TemporaryFolder folder;
    Engine::Application application{{.dataFolder = folder.path}};
    const Utils::Path file = GamePaths::credential();
};

}  // namespace

TEST_F(CredentialTest, ThePasswordNeverStandsInTheFile) {
    const Credential credential{.userId = "id",
                                .username = "name",
                                .password = "secret",
                                .avatarUrl = {},
                                .authentication = Authentication::Moderator,
                                .isNewAccount = true};
    const auto saved = credential.Save();
    application.RunFrame();
    EXPECT_TRUE(saved.isResolved());
    const std::string content = file.ReadData();
    EXPECT_EQ(content.find("secret"), content.npos);
    EXPECT_NE(content.find("\"avatarUrl\": null,\n\t\"authentication\": \"Moderator\""), content.npos)
        << content;

    const auto loaded = Load();
    EXPECT_EQ(loaded.value().password, "secret");
    EXPECT_TRUE(loaded.value().isModerator());
    EXPECT_FALSE(loaded.value().isAdmin());
}

TEST_F(CredentialTest, AFileThatCannotBeReadIsKeptForLater) {
    EXPECT_TRUE(Load().isRejected());
    EXPECT_TRUE(std::filesystem::is_empty(folder.path));

    file.WriteData(R"({"userId":"id","password":"typed by hand"})");
    EXPECT_EQ(Load().value().password, "typed by hand");

    file.WriteData(R"({"userId":"id","password":"sealed:0123"})");
    EXPECT_TRUE(Load().isRejected());
    EXPECT_FALSE(file.Exists());
    std::string name;
    for (const auto& entry : std::filesystem::directory_iterator(folder.path))
        if (entry.is_regular_file()) name = entry.path().filename();
    EXPECT_TRUE(name.starts_with("credential broken")) << name;
}

TEST_F(CredentialTest, ADamagedKeyGivesWayToItsCopyOrToANewOne) {
    const Utils::Path key = file.WithFileName("key");
    key.WriteData("short");
    Credential{.userId = "id", .password = "secret"}.Save();
    application.RunFrame();
    EXPECT_EQ(Load().value().password, "secret");
    for (const char* damage : {"", "as long as a key, but another one"}) {
        key.WriteData(damage);
        EXPECT_EQ(Load().value().password, "secret") << damage;
    }

    std::filesystem::remove_all(folder.path);  // and now nothing can be written at all
    Engine::ReplaceFile(folder.path, "in the way");
    const auto saved = Credential{.userId = "id"}.Save();
    application.RunFor(3);
    EXPECT_TRUE(saved.isRejected());
}
