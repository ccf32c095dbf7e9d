#pragma once

#include "server/HttpServer.h"
#include "server/Storage.h"

#include <filesystem>
#include <string_view>

namespace BackEnd {

/// What browsers, and the game's loaders of pictures and videos, get from the server:
///
/// - /flags/png250px/se.png: the flag of a nation
/// - /avatars/KEY=s300: the picture of a player
/// - /pages/terms.html: a page for players, one of assets/pages
/// - /api/info: where a video can be played from, see GetVideoInfo
/// - /videos/first-ride.webm: a video, one of assets/videos
/// - /reports/: the faults that were reported, for whoever runs the server
class WebFiles {
public:
    /// Reports lie in this folder.
    WebFiles(Storage& storage, std::filesystem::path folder);

    HttpServer::Response Give(const HttpServer::Request& request, bool isOwner = false) const;

private:
    static std::string FindVideo(const HttpServer::Request& request);
    std::string FindPicture(std::string_view name) const;
    std::string ListReports() const;

    Storage& storage;
    const std::filesystem::path reports;
};

}  // namespace BackEnd
