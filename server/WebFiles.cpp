/*
 * Answers requests for files by the start of their path: flags, pages and videos from the assets
 * folder, avatars from the storage, and reports, for the owner only, from a folder of their own.
 * Give takes a prefix off the path and hands the rest to GiveFile, where FindFile checks the name
 * before the disk is asked. What fits nowhere ends in 404.
 */
#include "server/WebFiles.h"

#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/data/Json.h"
#include "game/backend/api/Services.h"
#include "server/Call.h"
#include "server/Form.h"

#include <algorithm>
#include <set>

namespace BackEnd {
namespace {

using Response = HttpServer::Response;
using ZarvoNet::API::Qrux::GetVideoInfo;

std::string TypeOf(const std::filesystem::path& file) {
    const auto ending = file.extension();
    if (ending == ".png") return "image/png";
    if (ending == ".webm") return "video/webm";
    if (ending == ".html") return "text/html; charset=utf-8";
    return ending == ".css" ? "text/css" : "text/plain; charset=utf-8";
}

// A file of a folder; its name comes from outside. None when there is no such file.
std::optional<std::filesystem::path> FindFile(const std::filesystem::path& folder, std::string_view name) {
    // The dot is among the characters passed to IsPlain, so a name that starts with one, such as
    // "..", is refused separately. An empty name leads to the folder itself, which is no regular
    // file.
    const bool isPlain = !name.starts_with('.') && Call::IsPlain(name, 64, "-_.");
    std::filesystem::path file = folder / name;
    if (!isPlain || !std::filesystem::is_regular_file(file)) return {};
    return file;
}

Response GiveFile(const std::filesystem::path& folder, std::string_view name) {
    const auto file = FindFile(folder, name);
    if (!file) return {.status = 404};
    return {.contentType = TypeOf(*file), .body = Engine::ReadFile(*file)};
}

// Meant for text between tags: quotes stay as they are, so the result does not suit an attribute.
std::string Escape(std::string_view text) {
    std::string escaped;
    for (const char character : text)
        escaped += character == '<' ? "&lt;" : character == '&' ? "&amp;" : std::string(1, character);
    return escaped;
}

// Shortens the path only on a match, so Give can try one start after another.
bool TakeStart(std::string_view& path, std::string_view start) {
    if (!path.starts_with(start)) return false;
    path.remove_prefix(start.size());
    return true;
}

}  // namespace

WebFiles::WebFiles(Storage& usedStorage, std::filesystem::path folder)
    : storage(usedStorage), reports(std::move(folder) / "reports") {}

Response WebFiles::Give(const HttpServer::Request& request, bool isOwner) const {
    const std::filesystem::path& assets = Engine::Application::Options().assetsFolder;
    std::string_view path = request.path;
    // For a path of slashes alone the search gives npos, which min turns into the full length, and
    // the path becomes empty.
    path.remove_prefix(std::min(path.find_first_not_of('/'), path.size()));
    if (TakeStart(path, "flags/png250px/")) return GiveFile(assets / "flags", path);
    if (TakeStart(path, "pages/")) return GiveFile(assets / "pages", path);
    if (TakeStart(path, GetVideoInfo::watchPage)) return GiveFile(assets / "videos", path);
    if (path == GetVideoInfo::path) return {.contentType = "application/json", .body = FindVideo(request)};
    if (TakeStart(path, "avatars/")) {
        std::string picture = FindPicture(path.substr(0, path.find('=')));
        if (!picture.empty()) return {.contentType = "image/png", .body = std::move(picture)};
    } else if (TakeStart(path, "reports/")) {
        if (!isOwner) return {.status = 401};
        if (path.empty()) return {.contentType = "text/html; charset=utf-8", .body = ListReports()};
        // The path "a-1/report.txt" gives the report "a-1" and leaves "report.txt" as the name of
        // the file.
        const std::string_view report = path.substr(0, path.find('/'));
        if (Call::IsPlain(report, 64, "-") && TakeStart(path, std::string(report) + "/"))
            return GiveFile(reports / report, path);
    }
    return {.status = 404};
}

std::string WebFiles::FindVideo(const HttpServer::Request& request) {
    const std::string page = Form::FindField(request.query, "url").value_or("");
    // Without a slash, npos plus 1 is 0, so the whole text is the name. An unknown video gives an
    // empty list and not 404.
    const std::string file = page.substr(page.rfind('/') + 1) + ".webm";
    GetVideoInfo::Response answer;
    if (FindFile(Engine::Application::Options().assetsFolder / "videos", file))
        answer.videos.push_back({page + ".webm"});
    return Engine::Json::Write(answer, Engine::Json::Dialect::Wire);
}

// Only a key that some user has as his avatar is answered. Other blobs give an empty text, which
// Give turns into 404.
std::string WebFiles::FindPicture(std::string_view key) const {
    return storage.Read([&](Database& database) {
        return database
            .Find<std::string>(
                "SELECT data FROM blobs WHERE key = ?1 AND EXISTS (SELECT 1 FROM users WHERE avatarKey = ?1)",
                key)
            .value_or("");
    });
}

std::string WebFiles::ListReports() const {
    std::set<std::filesystem::path, std::greater<>> newestFirst;
    std::error_code noneYet;
    // With the error code a missing folder gives an empty list and not an exception. The order is
    // by name, descending, so the newest come first as long as names grow with time.
    for (const auto& report : std::filesystem::directory_iterator(reports, noneYet))
        newestFirst.insert(report.path());
    std::string page = "<!DOCTYPE html><title>Reports</title><h1>Reports</h1>";
    for (const auto& report : newestFirst) {
        std::set<std::string> files;
        for (const auto& file : std::filesystem::directory_iterator(report))
            files.insert(file.path().filename());
        if (!files.contains("report.txt")) continue;  // it is still being written
        const std::string text = Engine::ReadFile(report / "report.txt");
        const std::string name = report.filename();
        page += "<h2>" + Escape(text.substr(0, text.find('\n'))) + "</h2><p>" + name;
        // These links are relative, so they count on the list being served at a path that ends in
        // a slash, as Give does.
        for (const std::string& file : files) page += " <a href='" + name + "/" + file + "'>" + file + "</a>";
    }
    return page;
}

}  // namespace BackEnd
