/*
 * Names each version of a file by a hash of its bytes and lists the names, the oldest first. Add
 * puts a number behind a hash that is there already, so lookups by file compare beginnings.
 * Lookups between two lists compare whole names.
 */
#include "game/levels/DraftVersions.h"

#include "engine/data/Format.h"

#include <algorithm>

namespace DraftVersions {
namespace {

constexpr size_t most = 150;  // that are kept; a server lists those of hundreds of drafts

bool Contains(const Names& versions, const std::string& name) {
    return std::ranges::find(versions, name) != versions.end();
}

// Short, as a list holds many; nobody but their player could want two that are alike.
std::string NameOf(std::string_view file) {
    uint64_t hash = 0xcbf29ce484222325;
    // Without the cast, bytes from 0x80 on would give other names on devices whose char is signed.
    for (const char byte : file) hash = (hash ^ static_cast<unsigned char>(byte)) * 0x100000001b3;
    return Engine::Format("{0:x16}", static_cast<int64_t>(hash));
}

}  // namespace

void Add(Names& versions, std::string_view file) {
    const std::string name = NameOf(file);
    std::string next = name;
    for (int time = 2; Contains(versions, next); ++time) next = name + '-' + std::to_string(time);
    versions.push_back(std::move(next));
    // At 151 names this drops the second one: the first, by which AreRelated compares, and the
    // newest 149 stay.
    if (versions.size() > most) versions.erase(versions.begin() + 1, versions.end() - (most - 1));
}

Names UpTo(Names versions, std::string_view file) {
    const std::string name = NameOf(file);
    // Searched from the newest, so {id, a, b, a-2, c} with the bytes of a is cut after a-2, not
    // after a.
    const auto same = std::find_if(versions.rbegin(), versions.rend(),
                                   [&](const std::string& version) { return version.starts_with(name); });
    if (same == versions.rend())
        Add(versions, file);
    else
        versions.erase(same.base(), versions.end());
    return versions;
}

bool IsNewest(const Names& versions, std::string_view file) {
    return !versions.empty() && versions.back().starts_with(NameOf(file));
}

bool Leads(const Names& version, const Names& other) {
    return !version.empty() && Contains(other, version.back());
}

bool AreRelated(const Names& one, const Names& other) {
    return !one.empty() && !other.empty() && one.front() == other.front();
}

}  // namespace DraftVersions
