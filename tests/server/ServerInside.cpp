/*
 * Answers the program's web requests from the server's operations in the same process. The
 * constructor puts Receive in place of the network and adds Deliver to the input phase of the
 * frames. Receive works out an answer at once but queues it with an arrival time, and Deliver
 * hands it over when the program's clock has got there, so frames have to run before a client
 * hears anything.
 */
#include "tests/server/ServerInside.h"

#include "engine/data/Service.h"
#include "game/backend/GlobalSettings.h"

using namespace Engine;

namespace {

constexpr std::string_view address = "http://server/";

}  // namespace

// The header declares ownFolder before storage and operations, so its path exists when these
// initialisers use it.
ServerInside::ServerInside(uint64_t seed, std::filesystem::path folder)
    : storage((folder.empty() ? ownFolder.path : folder) / "server.sqlite"),
      operations(storage, folder.empty() ? ownFolder.path : folder),
      random(seed) {
    Application& application = Application::Current();
    operations.clock.DriveByHand(application.clock.utcNow());
    Service<ZarvoNet::GlobalSettings>().serverUrl = address;
    WebRequest::substitute() = [this](const WebRequest& request) { return Receive(request); };
    application.loop.AddWork(FrameLoop::Phase::Input, [this] { Deliver(); });
}

ServerInside::~ServerInside() {
    // The substitute holds this object's address, so no request may reach it afterwards.
    WebRequest::substitute() = {};
}

void ServerInside::Pass(double seconds, double frame) {
    Application& application = Application::Current();
    // Whole frames are run, so the time can overshoot: Pass(1, 0.3) runs four frames, which make
    // 1.2 seconds.
    for (double passed = 0; passed < seconds; passed += frame) {
        application.clock.Advance(frame);
        application.loop.RunFrame(frame);
    }
}

Promise<WebAnswer> ServerInside::Receive(const WebRequest& request) {
    if (!request.form) return Promise<WebAnswer>::Resolved({404});  // it has no files
    const auto happens = [this](double share) { return random.Double() < share; };
    const Clock& clock = Application::Current().clock;
    Answer answer{.arrival = clock.realTime() + random.Double() * faults.longestDelay};
    const auto promise = answer.deferred.promise();
    const bool isUnreachable = isDown || happens(faults.unreachable);
    const bool isRefused = happens(faults.refused), isBroken = happens(faults.broken);
    if (!isUnreachable) {
        std::vector<ZarvoNet::ZNFile> files;
        for (const auto& [name, data] : request.form->files) files.push_back({name, data});
        // A request that arrives twice is carried out twice, and the client gets the second
        // answer.
        for (int times = happens(faults.twice) ? 2 : 1; times > 0; --times)
            answer.body = isRefused ? operations.Failure(Quorvex::Net::ResponseStatus::FAILED, "No")
                                    : operations.Answer(request.url.substr(address.size()),
                                                        request.form->fields.at("json"), std::string(address),
                                                        files, {.isOwner = true});
        if (isBroken) answer.body->resize(answer.body->size() / 2);
        if (!excuse.empty()) answer.body = excuse;
    }
    // A lost request has been carried out by now; only its answer is dropped.
    if (!happens(faults.lost)) answers.push_back(std::move(answer));
    return promise;
}

void ServerInside::Deliver() {
    const Clock& clock = Application::Current().clock;
    const double now = clock.realTime();
    operations.clock.Advance((clock.utcNow() - operations.clock.utcNow()).totalSeconds());
    for (size_t i = 0; i < answers.size();) {
        if (answers[i].arrival > now) {
            ++i;
            continue;
        }
        // The answer leaves the queue before it is resolved, since whoever hears it may send a
        // request that adds to the queue. The next one moves into its place, so i stays.
        const Answer answer = std::move(answers[i]);
        answers.erase(answers.begin() + static_cast<std::ptrdiff_t>(i));
        if (answer.body)
            answer.deferred.Resolve({200, *answer.body});
        else
            answer.deferred.Reject("Nobody answers");
    }
}
