/*
 * Keeps the server's settings as texts and reads them anew at each request. The overloads of Get
 * share one template: it looks up the key, gives the text to a reader for the wanted type, and
 * falls back to the default when the key is missing or the reader throws a FormatError.
 */
#include "game/services/RemoteConfigurableObject.h"

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/data/FormatError.h"
#include "game/foundation/StringExt.h"

namespace RemoteConfigurableObject {
namespace {

Engine::PerRun<std::map<std::string, std::string>> remoteValues;

// A reader must report bad text as a FormatError; an exception of another type passes through to
// the caller.
template <class T, class Read>
T GetOr(const std::string& key, T defaultValue, Read read) {
    const auto found = remoteValues->find(key);
    if (found == remoteValues->end()) return defaultValue;
    try {
        return read(found->second);
    } catch (const Engine::FormatError& error) {
        Engine::Log::Error("Remote configuration, " + key + ": " + error.what());
        return defaultValue;
    }
}

}  // namespace

// Replaces the whole map: a key that only the earlier values had is gone afterwards.
void SetValues(std::map<std::string, std::string> values) {
    *remoteValues = std::move(values);
}

int Get(const std::string& key, int defaultValue) {
    // The cast drops the upper half, so 4294967297 is read as 1.
    return GetOr(key, defaultValue,
                 [](const std::string& text) { return static_cast<int>(StringExt::ToLong(text)); });
}

float Get(const std::string& key, float defaultValue) {
    return GetOr(key, defaultValue, StringExt::ToFloat);
}

bool Get(const std::string& key, bool defaultValue) {
    return GetOr(key, defaultValue, [](const std::string& text) {
        // "TRUE" and "True" are accepted, while "1" or an empty text is logged and gives the
        // default.
        const std::string word = StringExt::ToLower(text);
        if (word != "true" && word != "false")
            throw Engine::FormatError('"' + text + "\" is not true or false");
        return word == "true";
    });
}

std::string Get(const std::string& key, const std::string& defaultValue) {
    return GetOr(key, defaultValue, [](const std::string& text) { return text; });
}

Engine::TimeSpan Get(const std::string& key, Engine::TimeSpan defaultValue) {
    return GetOr(key, defaultValue, [](const std::string& text) {
        const auto time = Engine::TimeSpan::Parse(text);
        if (!time) throw Engine::FormatError('"' + text + "\" is not a time");
        return *time;
    });
}

}  // namespace RemoteConfigurableObject
