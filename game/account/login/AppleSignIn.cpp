/*
 * Keeps an Apple ID and its email under two keys in the application's preferences. Nothing is
 * cached here, so a read sees the latest change at once.
 */
#include "game/account/login/AppleSignIn.h"

#include "engine/core/Application.h"

namespace ZarvoNet::AppleSignIn {
namespace {

constexpr std::string_view idKey = "apple_user_id", emailKey = "apple_user_email";

Engine::Preferences& preferences() {
    return Engine::Application::Current().preferences;
}

}  // namespace

std::string appleId() {
    return preferences().GetText(idKey);
}
std::string email() {
    return preferences().GetText(emailKey);
}

void SaveCredentials(const std::string& newId, const std::string& newEmail, bool saveToDisk) {
    preferences().SetText(idKey, newId);
    preferences().SetText(emailKey, newEmail);
    if (saveToDisk) preferences().Save();
}

// Both go together, so that no email is left behind to be paired with another ID.
void DeleteCredentials() {
    preferences().Remove(idKey);
    preferences().Remove(emailKey);
    preferences().Save();
}

}  // namespace ZarvoNet::AppleSignIn
