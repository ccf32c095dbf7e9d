/*
 * Keeps this device's wallet in step with the server. An exchange sends the counters without the
 * deeds, the deeds by themselves, and takes the server's counters back with the uncounted deeds on
 * top. One exchange runs at a time and goes round again while there are more pages of items, new
 * changes to upload or a server that wants to be told everything. What has been sent stays in
 * uploadItems and isUploadingData until an answer settles it or SendAgain puts it back.
 */
#include "game/economy/SharedLedger.h"

#include "engine/core/Application.h"
#include "engine/data/Service.h"
#include "game/backend/AccountNews.h"
#include "game/backend/GlobalSettings.h"
#include "game/foundation/News.h"
#include "game/foundation/TimeUtil.h"

#include <algorithm>
#include <iterator>
#include <utility>

using Engine::Promise;
using Utils::TimeUtil::IsOlderThanSeconds;

namespace ZarvoNet::Qrux {
namespace {

constexpr float syncIntervalSeconds = 300;
constexpr float pageRetrySeconds = 3;
constexpr float retrySeconds = 7;
constexpr int failuresPerCursor = 3;

}  // namespace

bool SharedLedger::isTimeToSynchronize() const {
    if (!hasLoaded || !Engine::Service<GlobalSettings>().isLoggedIn() || isSynchronizing()) return false;
    // Between two pages of items only a recent failure holds things up, for 3 seconds. Otherwise
    // 300 seconds must have passed since the last answer and 7 since the last failure.
    if (itemsCursor) return IsOlderThanSeconds(lastRequestFailureTime, pageRetrySeconds);
    return IsOlderThanSeconds(lastSyncTime, syncIntervalSeconds) &&
           IsOlderThanSeconds(lastRequestFailureTime, retrySeconds);
}

Promise<> SharedLedger::Synchronize() {
    if (!hasLoaded || !Engine::Service<GlobalSettings>().isLoggedIn())
        return Promise<>::Rejected("There is no wallet to synchronise");
    if (!isSynchronizing()) synchronizing = Exchange(Engine::Application::Current().helper());
    return *synchronizing;
}

void SharedLedger::TellAllAgain() {
    // An empty run makes the next MakeRequest list all items, not just the new ones.
    serverRun.clear();
    modificationDate = 0;
    lastSyncTime = {};
    Save();
}

Promise<> SharedLedger::Exchange(Engine::Component& helper) {
    const std::string owner = Engine::Service<GlobalSettings>().credential->userId;
    bool shouldTellAll = false;
    do {
        const SynchronizeWallet::Request request = MakeRequest();
        try {
            const auto answer = co_await SynchronizeWallet::SendRequest(helper, request);
            const auto& player = Engine::Service<GlobalSettings>().credential;
            // Taking the answer after a change of account would write one player's counters into
            // another's wallet.
            if (!player || player->userId != owner) co_return;  // this is another one's wallet now
            shouldTellAll = answer.lacksItems;
            Take(answer, request.deeds);
        } catch (const Engine::Rejection&) {
            lastRequestFailureTime = Engine::Application::Current().clock.utcNow();
            // The third failure in a row drops the cursor, so the next request goes without it
            // rather than asking for the same page for ever.
            if (++failureCount >= failuresPerCursor) itemsCursor.reset();
            SendAgain();
            throw;
        }
    } while (itemsCursor || shouldTellAll || hasDataToUpload);
}

// What is in the deeds is told by them alone.
API::Qrux::SynchronizeWallet::Request SharedLedger::MakeRequest() {
    Deed done = SumOfDeeds();
    // With 120 soft of which 20 stand in deeds, the request says 100 and the deeds tell the 20, so
    // they are not added twice.
    SynchronizeWallet::Request request{.soft = soft - done.soft,
                                       .hard = hard - done.hard,
                                       .rockets = rockets - done.rockets,
                                       .itemsCursor = itemsCursor,
                                       .modificationDate = modificationDate,
                                       .totalItemCount = static_cast<int>(items.size()),
                                       .deeds = deeds,
                                       .serverRun = serverRun};
    if (serverRun.empty()) {
        for (const auto& [id, item] : items) AddOnce(newItems, id);
        std::ranges::copy_if(doneOnce, std::back_inserter(request.doneOnce), [&](const auto& name) {
            return std::ranges::find(deeds, name, &Deed::name) == deeds.end();
        });
    }
    for (const std::string& id : newItems) {
        request.items.push_back({items[id] - done.items[id], id});
        AddOnce(uploadItems, id);
    }
    newItems.clear();
    CloseDeed();  // what has been sent stays as it is
    isUploadingData = std::exchange(hasDataToUpload, false);
    return request;
}

void SharedLedger::Take(const SynchronizeWallet::Response& answer, const std::vector<Deed>& sent) {
    lastSyncTime = Engine::Application::Current().clock.utcNow();
    failureCount = 0;
    isUploadingData = false;
    serverRun = answer.lacksItems ? "" : answer.serverRun;
    // Nothing more of such an answer is used. The items sent go back to newItems, and Exchange
    // asks again with an empty run.
    if (answer.lacksItems) return SendAgain();
    uploadItems.clear();
    if (answer.wasEmptied) doneOnce.clear();
    for (const std::string& name : answer.doneOnce)
        if (!WasDone(name)) RememberDeed(name);
    bool hasChanged = std::exchange(modificationDate, answer.modificationDate) != answer.modificationDate;
    if (answer.hasCountedDeeds)
        hasChanged |= std::erase_if(deeds, [&](const Deed& deed) {
                          // Name and number must both match a deed of this request, so those made
                          // during the wait stay and go out next.
                          return std::ranges::any_of(sent, [&](const Deed& counted) {
                              return counted.name == deed.name && counted.number == deed.number;
                          });
                      }) > 0;
    CloseDeed();  // it may have another place now
    Deed done = SumOfDeeds();
    if (answer.wasEmptied) items = done.items;
    const auto take = [&](Currency& mine, const Currency& now) {
        hasChanged |= mine != now;
        mine = now;
    };
    // If the server says 100 and a deed it has not counted holds 20, the player has 120.
    take(soft, answer.soft + done.soft);
    take(hard, answer.hard + done.hard);
    take(rockets, answer.rockets + done.rockets);
    for (const SynchronizeWallet::Item& item : answer.items) take(items[item.id], item + done.items[item.id]);
    itemsCursor = answer.itemsCursor;
    if (hasChanged) Save();
    OnSynchronized(answer.wasEmptied);
    if (answer.hasLostData) News<ServerLostData>()({});
}

void SharedLedger::SendAgain() {
    hasDataToUpload |= std::exchange(isUploadingData, false);
    for (const std::string& id : std::exchange(uploadItems, {})) AddOnce(newItems, id);
}

}  // namespace ZarvoNet::Qrux
