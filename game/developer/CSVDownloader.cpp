/*
 * Fetches tables from the web and puts them into the assets folder only once the whole set has
 * passed. The new texts go into a temporary copy built of links, on which an application runs so
 * that TableCheck sees them beside the other tables. Any fault, from a download or from the check,
 * ends the work before the real folder is written.
 */
#include "game/developer/CSVDownloader.h"

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "game/developer/TableCheck.h"
#include "game/economy/CSVRewardManager.h"
#include "game/foundation/FileUtil.h"

namespace fs = std::filesystem;

namespace CSVDownloader {
namespace {

/// Looks like an assets folder with all that belongs to it, but what is written there does not reach it.
class TrialAssets {
public:
    explicit TrialAssets(const fs::path& assets) {
        std::string name = fs::temp_directory_path() / "qrux-XXXXXX";
        if (!mkdtemp(name.data())) throw std::runtime_error("No temporary folder can be made");
        root = name;
        // A symbolic link with a relative target is resolved from the folder of the link, so the
        // targets must be absolute.
        const fs::path source = fs::absolute(assets);
        fs::create_directory_symlink(source.parent_path() / "art", root / "art");
        // Data is left out here because the next line makes it a real folder with one link per
        // entry; a single link would lead straight into the source.
        Link(source, folder(), "data");
        Link(source / "data", folder() / "data");
    }
    ~TrialAssets() {
        std::error_code ignored;
        // Removes the links but not what they point to. The error code keeps a failure from
        // throwing out of the destructor.
        fs::remove_all(root, ignored);
    }

    fs::path folder() const { return root / "assets"; }

private:
    static void Link(const fs::path& from, const fs::path& to, std::string_view except = {}) {
        fs::create_directory(to);
        for (const auto& entry : fs::directory_iterator(from))
            if (entry.path().filename() != except) fs::create_symlink(entry, to / entry.path().filename());
    }

    fs::path root;
};

// Runs frames until the promise settles, and turns a rejection into an exception that the caller
// can list as a fault.
template <class T>
T WaitFor(Engine::Application& application, const Engine::Promise<T>& promise) {
    while (promise.isPending()) application.RunFrame();
    if (promise.isRejected()) throw std::runtime_error(promise.failure().message);
    if constexpr (!std::is_void_v<T>) return promise.value();
}

}  // namespace

const std::map<std::string, std::vector<std::string>>& tables() {
    static const std::map<std::string, std::vector<std::string>> all = [] {
        std::vector<std::string> rewards = CSVRewardManager::itemGroupFileNames();
        const auto& rewardTables = CSVRewardManager::rewardFileNames();
        rewards.insert(rewards.end(), rewardTables.begin(), rewardTables.end());
        return std::map<std::string, std::vector<std::string>>{
            {"bags",
             {"Box Configuration.csv", "Box Ladder Drops.csv", "Box Onboarding Boxes.csv",
              "Lootbox Distribution.csv", "Free Lootbox Distribution.csv"}},
            {"bosses", {"Boss Equipment.csv"}},
            {"career", {"Zone Unlock Requirement.csv"}},
            {"colours", {"Bike - Colors.csv"}},
            {"experience", {"Player Experience Progression.csv"}},
            {"goals", {"Daily Goals Import Sheet - Goals.csv"}},
            {"leagues", {"Versus Ranking.csv"}},
            {"rewards", rewards},
            {"store", {"Store Layout.csv"}}};
    }();
    return all;
}

std::vector<std::string> DownloadSpreadsheets(const fs::path& assetsFolder,
                                              const CSVDownloadInformation& information) {
    // Declared before the application, so the folder outlives it.
    const TrialAssets trial(assetsFolder);
    Engine::Application application({.assetsFolder = trial.folder()});
    // The loop starts all downloads before the first wait, so they can run side by side.
    std::map<std::string, Engine::Promise<std::string>> files;
    for (const auto& [table, url] : information)
        files.emplace(table, Utils::FileUtil::LoadURL(application.helper(), url));
    std::vector<std::string> faults;
    for (const auto& [table, file] : files) {
        try {
            // Needs a comma after the first line break: "A,B\n1,2" passes, while a text of one
            // line fails because the search then starts at npos.
            const std::string text = WaitFor(application, file);
            // The first line may be a heading.
            if (text.find(',', text.find('\n')) == text.npos)
                throw std::runtime_error("There is no table at its address");
            Engine::ReplaceFile(trial.folder() / "data" / table, text);
        } catch (const std::exception& error) {
            faults.push_back(table + ": " + error.what());
        }
    }
    if (!faults.empty()) return faults;
    faults = TableCheck::FindFaults();
    if (faults.empty())
        for (const auto& [table, file] : files)
            Engine::ReplaceFile(assetsFolder / "data" / table, file.value());
    return faults;
}

}  // namespace CSVDownloader
