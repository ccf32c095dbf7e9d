#pragma once

#include "game/backend/api/Tracks.h"

#include <functional>
#include <string>

/// Counts the races started on each track until the server has been told, so that the player sees them at
/// once. Every account has a file of its own, which is read when the account is first asked for.
namespace UnsyncedTrackStats {

/// Reads the account's file unless that has been done. Counts made before are added to it.
Engine::Promise<> LoadIfNeeded();
int GetNewAttempts(const std::string& levelId);
/// Counts one and returns the new count; the file is not written yet.
int IncrementAttempts(const std::string& levelId);

/// There are counts that the file lacks.
bool isDirty();
Engine::Promise<> Save();

using Update = ZarvoNet::API::Qrux::UpdateLevelProgress::Request;
using Send = std::function<Engine::Promise<>(const Update&)>;
Engine::Promise<> SendToServer(const Update& update);
/// Tells the server of the attempts on a track, if there are any. They stay in the file until it has
/// answered, and are sent again when it does not; it knows then which ones it has counted.
void UploadAttempts(const std::string& levelId, const Send& send = SendToServer);

}  // namespace UnsyncedTrackStats
