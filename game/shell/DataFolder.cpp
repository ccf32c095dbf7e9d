/*
 * Tries to lock the data folder until that succeeds or the player gives up. After a filesystem
 * error a short-lived application shows the reason, and its answer decides whether the loop goes
 * round again. A headless run has nobody to ask, so there the first error ends the attempt.
 */
#include "game/shell/DataFolder.h"

#include "engine/data/Localisation.h"
#include "engine/draw/Screen.h"
#include "game/menus/GenericErrorPopup.h"

using namespace Engine;

namespace DataFolder {
namespace {

bool IsBusy(const std::filesystem::filesystem_error& error) {
    return error.code() == std::errc::device_or_resource_busy;
}

// A run of its own, which has no files. Returns whether to try again.
bool Tell(const std::filesystem::path& folder, const std::filesystem::filesystem_error& error) {
    Application application({.dataFolder = {}, .isHeadless = false, .isFast = false});
    Preferences saved;
    // Read directly from the folder, since this application has none of its own and would not know
    // the player's language.
    saved.Load(folder / "preferences");
    Localisation::SetLanguage(saved.GetText("LocalizationLanguage", Localisation::language()));
    Screen::Open("Qrux");
    bool triesAgain = false;
    const std::string text = Localisation::Text(IsBusy(error) ? "Errors/TwoGames" : "Errors/NoFolder") +
                             "\n\n" + error.path1().string();
    GenericErrorPopup::Open()->Init(Localisation::Text("Errors/Title"), text,
                                    Localisation::Text("General/TryAgain"), [&] {
                                        // Capturing by reference works because Run returns before
                                        // these locals end. The flag stays false when the window
                                        // is closed without this button.
                                        triesAgain = true;
                                        application.Quit();
                                    });
    application.Run();
    return triesAgain;
}

}  // namespace

std::unique_ptr<FolderLock> Claim(const Application::Options& options) {
    const std::filesystem::path& folder = options.dataFolder;
    for (;;) {
        try {
            // Only filesystem errors are handled here; others reach the caller.
            return std::make_unique<FolderLock>(folder);
        } catch (const std::filesystem::filesystem_error& error) {
            if (options.isHeadless)
                throw std::runtime_error(IsBusy(error)
                                             ? "a game runs already with the files in " + folder.string()
                                             : error.path1().string() + " cannot be read and written");
            // Tell has ended its own application by now, so the caller or the next attempt does
            // not meet it.
            if (!Tell(folder, error)) return nullptr;
        }
    }
}

}  // namespace DataFolder
