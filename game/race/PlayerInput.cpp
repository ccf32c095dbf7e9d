/*
 * Keeps the player's bindings in the preferences: the constructor loads them, and each binding
 * that is added saves the whole set again.
 */
#include "game/race/PlayerInput.h"

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/data/Service.h"

using namespace Engine;

namespace {

constexpr std::string_view preferencesKey = "InputBindings";

}  // namespace

PlayerInput::PlayerInput() {
    accepts = [this](const Binding& binding) {
        if (binding != Key::Escape) return true;
        // Escape ends the listening and is refused as a binding.
        StopListening();
        return false;
    };
    onAdded = [this](Action&, const Binding& binding) {
        Log::Info("Binding added... " + binding.ToText());
        SaveBindings();
    };
    onRefused = [](Action&, const Binding&, std::string_view reason) {
        Log::Info("Binding rejected... " + std::string(reason));
    };
    const Preferences& preferences = Application::Current().preferences;
    // The actions already hold their default bindings here, which stay when nothing was saved.
    if (preferences.Has(preferencesKey)) Load(preferences.GetText(preferencesKey));
}

void PlayerInput::SaveBindings() const {
    Preferences& preferences = Application::Current().preferences;
    preferences.SetText(preferencesKey, ToText());
    preferences.Save();
}

void PlayerInput::ClearBindings() {
    Preferences& preferences = Application::Current().preferences;
    // Must go before the service is removed, or the next instance would load the old bindings
    // again.
    preferences.Remove(preferencesKey);
    preferences.Save();
    Service<PlayerInput>().RemoveNow();
}
