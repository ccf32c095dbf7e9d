/*
 * Speaks to the server as a client would, over HTTP through curl or by a direct call into the
 * operations, and makes up the runs and matches that tests need. Ask and Upload go through Send,
 * which wraps the data in an envelope and then calls the operations or picks one of two body
 * formats for Exchange. SignIn comes before requests that need an account, since its answer fills
 * the fields that Envelope reads. MakeRun computes a replay from the shape of the track, without
 * simulating the bike.
 */
#include "tests/server/TestClient.h"

#include "game/backend/api/Accounts.h"
#include "server/GameData.h"

#include <algorithm>
#include <cmath>

#include <curl/curl.h>

// A fresh client asks without an id, as the fields are set after the answer. On a client that is
// already signed in the request still carries the old id, and the new account then replaces it.
TestClient& TestClient::SignIn() {
    const auto account = Ask<ZarvoNet::API::LoginGuest>();
    userId = account.userId;
    password = account.password;
    return *this;
}

std::string TestClient::Send(std::string_view path, const std::string& data,
                             const std::vector<ZarvoNet::ZNFile>& files) const {
    // Without a network the envelope goes in as it is, neither escaped nor put into a form. The
    // password is not compared here: a non-empty one makes the caller the owner.
    if (operations)
        return operations->Answer(std::string(path), Envelope(data), url, files,
                                  {.address = address, .isOwner = !ownerPassword.empty()});
    if (files.empty()) return Exchange(path, "json=" + Escape(Envelope(data)));
    // The envelope travels as the first part, under the same name that it has in the short form.
    std::vector<ZarvoNet::ZNFile> parts{{"json", Envelope(data)}};
    parts.insert(parts.end(), files.begin(), files.end());
    return Exchange(path, Form(parts), "multipart/form-data; boundary=part");
}

std::string TestClient::Envelope(const std::string& data) const {
    ZarvoNet::RequestParameters parameters{"0.7", "qrux-release", "1.0.0", "android", {}, {}, {data}};
    if (!userId.empty()) {
        parameters.userId = userId;
        parameters.password = password;
    }
    return Write(parameters);
}

std::string TestClient::Form(const std::vector<ZarvoNet::ZNFile>& parts) {
    std::string form;
    for (const auto& [name, data] : parts)
        form += "--part\r\nContent-Disposition: form-data; name=\"" + name +
                "\"; filename=\"file\"\r\nContent-Type: application/octet-stream\r\n\r\n" + data + "\r\n";
    return form + "--part--\r\n";
}

// Keeps characters such as & and + in the JSON from being read as part of the form: {"a":1}
// becomes %7B%22a%22%3A1%7D. The buffer belongs to curl, so it is copied before curl_free.
std::string TestClient::Escape(const std::string& text) {
    char* escaped = curl_easy_escape(nullptr, text.data(), static_cast<int>(text.size()));
    std::string result = escaped;
    curl_free(escaped);
    return result;
}

std::string TestClient::Exchange(std::string_view path, const std::string& body,
                                 const std::string& contentType) const {
    CURL* curl = curl_easy_init();
    std::string answer;
    curl_slist* headers = curl_slist_append(nullptr, ("Content-Type: " + contentType).c_str());
    curl_easy_setopt(curl, CURLOPT_URL, (url + std::string(path)).c_str());
    // Otherwise curl would resolve "/../" itself and the server would never see such a path.
    curl_easy_setopt(curl, CURLOPT_PATH_AS_IS, 1L);
    curl_easy_setopt(curl, CURLOPT_TIMEOUT, 60L);
    if (!ownerPassword.empty()) curl_easy_setopt(curl, CURLOPT_USERPWD, (":" + ownerPassword).c_str());
    if (!range.empty()) curl_easy_setopt(curl, CURLOPT_RANGE, range.c_str());
    if (!body.empty()) {
        curl_easy_setopt(curl, CURLOPT_HTTPHEADER, headers);
        // The size is given because a body with files may contain zero bytes, where curl would
        // otherwise stop. Curl does not copy the body, which must live until the transfer is over.
        curl_easy_setopt(curl, CURLOPT_POSTFIELDSIZE, static_cast<long>(body.size()));
        curl_easy_setopt(curl, CURLOPT_POSTFIELDS, body.data());
    }
    // The plus turns the lambda into a plain function pointer, which a variadic function needs.
    // Returning any other count than the one received would make curl abort.
    const auto append = +[](char* data, size_t size, size_t count, std::string* text) {
        text->append(data, size * count);
        return size * count;
    };
    curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, append);
    curl_easy_setopt(curl, CURLOPT_WRITEDATA, &answer);
    // A transfer that breaks off or times out yields nothing rather than the part that had
    // arrived.
    if (curl_easy_perform(curl) != CURLE_OK) answer.clear();
    curl_slist_free_all(headers);
    curl_easy_cleanup(curl);
    return answer;
}

Replay MakeRun(double time, LevelData level) {
    // Positions count from the start line. The middle of the bike begins at -3.4, so the front
    // wheel stands at -2.7.
    constexpr float start = -3.4f, halfBike = 0.7f, wheelRadius = 0.33f;  // metres
    level.trackData.AddExtents();
    level.trackData.BuildHeights(0.2f);
    // Along the ground he keeps his speed, so he comes less far where it is steep: no engine drives him
    // harder there.
    constexpr double step = 0.1;
    std::vector<double> ways{0};  // to each step from the start on
    const auto heightAt = [&](size_t i) {
        const double x = static_cast<double>(start) + step * static_cast<double>(i);
        return static_cast<double>(
            level.trackData.GetCachedElevation(static_cast<float>(x) + level.startLinePosition()));
    };
    // The run is complete when the front wheel, not the middle, is at the finish: with the finish
    // at 100 the middle goes from -3.4 to 99.3, a distance of 102.7.
    const double distance = static_cast<double>(level.finishLinePosition() - halfBike - start);
    // The 50 metres beyond the finish keep ways[last + 1] within the vector and leave ground for
    // the final frame.
    for (size_t i = 1; step * static_cast<double>(i) < distance + 50; ++i)
        ways.push_back(ways.back() + std::hypot(step, heightAt(i) - heightAt(i - 1)));
    // Turns a way along the ground back into a horizontal distance. The search leaves out the
    // first and last entries, so next[-1] and next[0] exist even for a way of 0 or one past the
    // end. With the entries 0, 0.1 and 0.3, a way of 0.2 lies halfway into the second step and
    // gives 0.1 * (1 + 0.5) = 0.15.
    const auto distanceAfter = [&](double way) {
        const auto next = std::ranges::upper_bound(ways.begin() + 1, ways.end() - 1, way);
        const double share = (way - next[-1]) / (next[0] - next[-1]);
        return step * (static_cast<double>(next - ways.begin() - 1) + share);
    };
    const auto last = static_cast<size_t>(distance / step);
    const double way =
        ways[last] + (distance / step - static_cast<double>(last)) * (ways[last + 1] - ways[last]);
    // The clock sees the front wheel cross the line a step later.
    const float end = static_cast<float>(time);
    const double duration = time - Engine::Clock::fixedStep;
    // He gains speed as a bike does, or faster where there is too little time, and keeps it.
    const double gain = std::max(8.0, 4 * way / (duration * duration));  // metres per second squared
    // Solves way = speed * duration - speed² / (2 * gain) for the smaller speed. The lower bound
    // on gain keeps the root's argument at half of duration² or more. A way of 100 in 10 seconds
    // has a gain of 8 and a speed of 8 * (10 - √75), about 10.7, reached after 1.34 seconds.
    const double speed = gain * (duration - std::sqrt(duration * duration - 2 * way / gain));
    const auto placeAt = [&](float x, float height) {
        return Engine::Vector2(
            x, level.trackData.GetCachedElevation(x + level.startLinePosition()) + wheelRadius + height);
    };
    Replay run(0, Replay::Equipment());
    // A frame more than the way to the finish takes.
    for (int i = 0; i == 0 || run.snapshots.back().timestamp < end; ++i) {
        PlayerSnapshot frame;
        frame.timestamp = static_cast<float>(i) * Replay::secondsPerFrame;
        // The loop stops once a recorded frame reaches the end, so the crossing shows in the last
        // frame.
        frame.hasCrossedFinishLine = frame.timestamp >= end;
        const auto now = static_cast<double>(frame.timestamp), gaining = std::min(now, speed / gain);
        const float x =
            start + static_cast<float>(distanceAfter(gain * gaining * gaining / 2 + speed * (now - gaining)));
        frame.bike.rearWheel.position = placeAt(x - halfBike, 0);
        frame.bike.frontWheel.position = placeAt(x + halfBike, 0);
        frame.bike.rearWheel.velocity.x = frame.bike.frontWheel.velocity.x =
            static_cast<float>(gain * gaining);
        frame.bike.frame.position = frame.centerOfMass = frame.rider.position = placeAt(x, 0.5f);
        run.Record(frame, frame.timestamp);
    }
    run.FinalizeReplay(end, false);
    return run;
}

Replay MakeRun(double time, const std::string& levelId) {
    return MakeRun(time, BackEnd::GameData::ReadLevel(levelId));
}

ZarvoNet::API::Qrux::Versus::StartChallenge::Response BeginMatch(const TestClient& player,
                                                                 const TestClient& opponent) {
    using namespace ZarvoNet::API::Qrux::Versus;
    // They have searched for so long that their trophies do not matter.
    const int64_t began = player.Ask<ZarvoNet::API::GetServerTime>().serverTime - 3000;
    for (const TestClient* searcher : {&player, &opponent})
        searcher->Ask<MatchmakeChallenge>({.initialRequestTime = began});
    // The first answer is dropped because the opponent has not asked yet. Once both have, the
    // player asks again for the answer that counts.
    player.Ask<StartChallenge>({opponent.userId});
    opponent.Ask<StartChallenge>({player.userId});
    return player.Ask<StartChallenge>({opponent.userId});
}

Quorvex::Net::ResponseStatus StatusOf(const std::string& answer) {
    return Engine::Json::Read<ZarvoNet::RequestFailure>(answer).status;
}
