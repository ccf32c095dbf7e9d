/*
 * Keeps the session that was asked for in the preferences, where it outlives the game. Take stores
 * it before it asks the server, Count adds it to those left, and Finish removes it. There is one
 * record for all events and tracks, so Take for another track replaces it.
 */
#include "game/events/EventSession.h"

#include "engine/core/Application.h"
#include "game/foundation/RandomExt.h"

#include <sstream>

using ZarvoNet::API::Qrux::Events::StartEventRace;

namespace EventSession {
namespace {

constexpr const char* key = "EventSession";

// The one that has been asked for.
struct Session {
    int64_t eventId = 0;
    size_t track = 0;
    int usedBefore = 0;  // sessions on this track
    std::string name;

    bool IsFor(const RaceEvent& event, size_t ofTrack) const {
        return !name.empty() && eventId == event.id && track == ofTrack;
    }
};

Engine::Preferences& preferences() {
    return Engine::Application::Current().preferences;
}

// The fields are split at spaces, so the name must not contain one. If the text is empty or breaks
// off early the name stays empty, and IsFor then matches nothing.
Session Read() {
    Session session;
    std::istringstream text(preferences().GetText(key));
    text >> session.eventId >> session.track >> session.usedBefore >> session.name;
    return session;
}

void Save(const Session& session) {
    std::ostringstream text;
    text << session.eventId << ' ' << session.track << ' ' << session.usedBefore << ' ' << session.name;
    preferences().SetText(key, text.str());
    preferences().Save();
}

int CountUsed(const RaceEvent& event, size_t track) {
    const auto& used = event.userStats.usedSessions;
    return track < used.size() ? used[track] : 0;
}

}  // namespace

Engine::Promise<Answer> Take(Engine::Component& listener, const RaceEvent& event, size_t track) {
    Session session = Read();
    if (!session.IsFor(event, track)) {
        session = {event.id, track, CountUsed(event, track), RandomExt::UUID()};
        // Saved before the request: if the answer is lost, the next Take finds this name and sends
        // it again instead of a new one.
        Save(session);
    }
    return StartEventRace::SendRequest(listener, {event.id, static_cast<int>(track), session.name});
}

void Finish() {
    if (!preferences().Has(key)) return;
    preferences().Remove(key);
    preferences().Save();
}

int Count(const RaceEvent& event, size_t track) {
    const Session session = Read();
    // With usedBefore 2, a count of 3 means that the session was used up but not begun, so it adds
    // one. While the count is still 2 it adds nothing.
    const bool hasOne = session.IsFor(event, track) && CountUsed(event, track) > session.usedBefore;
    // A negative number would otherwise swallow the session that the player holds.
    return std::max(event.GetSessions(track), 0) + hasOne;
}

}  // namespace EventSession
