#include "game/backend/records/Stats.h"

#include "game/backend/UserDataManager.h"

#include <algorithm>

namespace ZarvoNet::Qrux::UserData {
namespace {

// Calls a function with each number that adds up. Files hold the shares in this order.
template <class Record, class Function>
void ForEachCounted(Record& stats, Function function) {
    function(stats.totalAttempts);
    function(stats.tracksPlayed);
    function(stats.backflips);
    function(stats.frontflips);
    function(stats.crashes);
    function(stats.timePlayed);
    function(stats.distanceTraveled);
    function(stats.eventRacesFinished);
    function(stats.versusLootBoxesRecieved);
    function(stats.storeLootBoxesRecieved);
}

Shares::Numbers CountedBy(const Stats& stats) {
    Shares::Numbers numbers;
    ForEachCounted(stats, [&](const auto& number) { numbers.push_back(static_cast<double>(number)); });
    return numbers;
}

}  // namespace

[[maybe_unused]] static const bool isUserData = UserDataManager::Add<Stats>();

// Nobody can do more in a life, and there is no room for more on a profile.
void Stats::OnLoad() {
    constexpr int64_t most = 999'999'999;
    for (int64_t* count : {&totalAttempts, &tracksPlayed, &backflips, &frontflips, &crashes})
        *count = std::clamp<int64_t>(*count, 0, most);
    for (double* amount : {&timePlayed, &distanceTraveled})
        *amount = *amount > 0 ? std::min(*amount, static_cast<double>(most)) : 0;  // also what is no number
    if (shares.byDevice.empty()) shares.AddWhatIsOld(CountedBy(*this));
}

void Stats::BeforeSave() {
    shares.AddWhatIsNew(CountedBy(*this));
}

void Stats::Join(const Stats& one, const Stats& other) {
    for (const Stats* side : {&one, &other}) {
        Shares theirs = side->shares;
        theirs.AddWhatIsNew(CountedBy(*side));  // it may not have been saved yet
        shares.Join(theirs);
        versusMatchesPlayed = std::max(versusMatchesPlayed, side->versusMatchesPlayed);
        hasChosenProfilePicture |= side->hasChosenProfilePicture;
        isCheating |= side->isCheating;
    }
    Shares::Numbers sum = shares.Sum();
    sum.resize(CountedBy(*this).size());
    ForEachCounted(*this, [next = sum.begin()](auto& number) mutable {
        number = static_cast<std::remove_reference_t<decltype(number)>>(*next++);
    });
}

}  // namespace ZarvoNet::Qrux::UserData
