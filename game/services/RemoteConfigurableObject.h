#pragma once

#include "engine/core/TimeSpan.h"

#include <map>
#include <string>

/// Numbers and switches that the server can change for everybody, without a new version of the game.
namespace RemoteConfigurableObject {

/// What the server says, by key. What it leaves out has its built-in value.
void SetValues(std::map<std::string, std::string> values);

// The built-in value stands in for one that the server leaves out, and, which is logged, for one that cannot
// be read. The server's integers have 64 bits, of which the lower 32 count.
int Get(const std::string& key, int defaultValue);
float Get(const std::string& key, float defaultValue);
bool Get(const std::string& key, bool defaultValue);
std::string Get(const std::string& key, const std::string& defaultValue);
/// A time such as "06:00:00"; a bare number counts days.
Engine::TimeSpan Get(const std::string& key, Engine::TimeSpan defaultValue);

/// One of them: an int, a float, a bool, a text or a time span.
template <class T>
struct Property {
    std::string key;
    T defaultValue{};

    T Get() const { return RemoteConfigurableObject::Get(key, defaultValue); }
};

}  // namespace RemoteConfigurableObject
