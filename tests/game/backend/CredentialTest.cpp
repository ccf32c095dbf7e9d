/*
 * Saves and loads the credential in a temporary folder, and checks that the password is sealed on
 * disk and that damaged files do as little harm as possible. Save and Load work through promises,
 * so the application has to run between a call and a look at its result.
 */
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
    // Runs the application for a moment, so that the promise is settled when the caller gets it.
    Engine::Promise<Credential> Load() {
        const auto loaded = Credential::Load(application.helper());
        application.RunFor(0.1);
        return loaded;
    }

    // The order of the three members matters: the application needs the folder's path, and
    // GamePaths is asked only once the application exists.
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
    // Pins the format of the file: an empty avatar address becomes null, and the authentication is
    // written by name.
    EXPECT_NE(content.find("\"avatarUrl\": null,\n\t\"authentication\": \"Moderator\""), content.npos)
        << content;

    const auto loaded = Load();
    EXPECT_EQ(loaded.value().password, "secret");
    EXPECT_TRUE(loaded.value().isModerator());
    EXPECT_FALSE(loaded.value().isAdmin());
}

TEST_F(CredentialTest, AFileThatCannotBeReadIsKeptForLater) {
    EXPECT_TRUE(Load().isRejected());
    // A failed load must not leave anything behind, not even a new key.
    EXPECT_TRUE(std::filesystem::is_empty(folder.path));

    // A password without the "sealed:" in front is taken as it stands.
    file.WriteData(R"({"userId":"id","password":"typed by hand"})");
    EXPECT_EQ(Load().value().password, "typed by hand");

    file.WriteData(R"({"userId":"id","password":"sealed:0123"})");
    // This one claims to be sealed but cannot be opened. The file is moved aside under a name that
    // begins with "credential broken", so its content is not lost.
    EXPECT_TRUE(Load().isRejected());
    EXPECT_FALSE(file.Exists());
    std::string name;
    for (const auto& entry : std::filesystem::directory_iterator(folder.path))
        if (entry.is_regular_file()) name = entry.path().filename();
    EXPECT_TRUE(name.starts_with("credential broken")) << name;
}

TEST_F(CredentialTest, NoDamagedFileSignsThePlayerOut) {
    Credential{.userId = "id", .password = "secret"}.Save();
    application.RunFrame();
    const auto key = file.WithFileName("key");
    // Each round spoils one file, either the key or the credential, and the password must still
    // come back. It therefore has to be recoverable without the spoilt file. The Save at the end
    // writes over the damage before the next round.
    for (const auto& [damaged, content] : {std::pair(key, ""), std::pair(key, "short"), std::pair(file, ""),
                                           std::pair(file, R"({"userId":"id","password":"sealed:0123"})")}) {
        damaged.WriteData(content);
        const auto loaded = Load();
        ASSERT_TRUE(loaded.isResolved()) << content;
        EXPECT_EQ(loaded.value().password, "secret");
        loaded.value().Save();  // as the game does with what the server tells of the account
        application.RunFrame();
    }
}

TEST_F(CredentialTest, ADamagedKeyGivesWayToANewOne) {
    // Nothing has been sealed with this key yet, so it can be replaced without losing a password.
    file.WithFileName("key").WriteData("short");
    Credential{.userId = "id", .password = "secret"}.Save();
    application.RunFrame();
    EXPECT_EQ(Load().value().password, "secret");

    std::filesystem::remove_all(folder.path);  // and now nothing can be written at all
    // A file now stands where the folder was, so nothing can be created under that path. The save
    // gets longer than the single frame that suffices elsewhere, and must then report its failure.
    Engine::ReplaceFile(folder.path, "in the way");
    const auto saved = Credential{.userId = "id"}.Save();
    application.RunFor(3);
    EXPECT_TRUE(saved.isRejected());
}
