#pragma once

#include <string>
#include <string_view>
#include <vector>

/// The versions of a draft's file that led to one of them: the draft's first id, then the name of each
/// version, the newest last. Names come from the bytes, so two devices and a server that have never met tell
/// whether they have the same version, one that was made from the other's, or another.
namespace DraftVersions {

using Names = std::vector<std::string>;

/// Adds the version that a file holds. It is another one also when the same bytes have been there before, as
/// when the player has taken something back or has changed the draft's name.
void Add(Names& versions, std::string_view file);
/// The versions that led to what a file holds: those before it, or all if it is a new one.
Names UpTo(Names versions, std::string_view file);
/// Whether a file holds the newest version.
bool IsNewest(const Names& versions, std::string_view file);
/// Whether a version is among those that led to another, or is that one.
bool Leads(const Names& version, const Names& other);
/// Whether both are versions of one draft, or of what was one once.
bool AreRelated(const Names& one, const Names& other);

}  // namespace DraftVersions
