#pragma once

#include "engine/data/JsonText.h"
#include "engine/data/OrderedMap.h"
#include "game/backend/Servlet.h"

/// Operations by which the makers of the game hear how it fares, and change what all games follow.
namespace ZarvoNet::API::Qrux {

/// Gives the values for RemoteConfigurableObject, as texts by key.
struct GetRemoteConfiguration : Servlet<GetRemoteConfiguration> {
    static constexpr std::string_view servletPath = "qrux/getremoteconfiguration";
    struct Response : ResponseBase {
        Engine::OrderedMap<std::string, std::string> values;

        ENGINE_DESCRIBE(Response, (ResponseBase), values)
    };
};

/// Tells what happened in the game. When an answer was lost, the same events may be sent again: readers of
/// the log know them by run and number.
struct ReportEvents : Servlet<ReportEvents> {
    static constexpr std::string_view servletPath = "qrux/reportevents";
    struct Event {
        int64_t number = 0;  ///< counted from the start of the run
        int64_t time = 0;    ///< by the device's clock, in milliseconds since 1970 UTC
        std::string name;
        Engine::JsonText parameters;  ///< an object

        ENGINE_DESCRIBE(Event, (), number, time, name, parameters)
    };
    struct Request {
        std::string run;  ///< a random text
        std::vector<Event> events;

        ENGINE_DESCRIBE(Request, (), run, events)
    };
};

/// Tells where videos can be played from. It answers a plain GET, as such services do:
/// "api/info?url=PAGE&format=best&flatten=true", with the address of a video's page.
struct GetVideoInfo {
    static constexpr std::string_view path = "api/info";
    static constexpr std::string_view watchPage = "videos/";  ///< the id of a video follows
    struct Video {
        std::string url;

        ENGINE_DESCRIBE(Video, (), url)
    };
    struct Response {
        std::vector<Video> videos;

        ENGINE_DESCRIBE(Response, (), videos)
    };
};

/// Tells of a fault, with the log and pictures of the screen.
struct ReportBug : UploadServlet<ReportBug> {
    static constexpr std::string_view servletPath = "qrux/reportbug";
    static constexpr std::array<std::string_view, 1> requiredFiles{"log.txt"};
    static constexpr std::array<std::string_view, 10> optionalFiles{
        "screenshot0.png", "screenshot1.png", "screenshot2.png", "screenshot3.png", "screenshot4.png",
        "screenshot5.png", "screenshot6.png", "screenshot7.png", "screenshot8.png", "screenshot9.png"};
    struct Request : UploadRequest {
        std::string summary;
        /// What the reporter wrote, and what he plays on, by name.
        Engine::OrderedMap<std::string, std::string> fields;

        ENGINE_DESCRIBE(Request, (UploadRequest), summary, fields)
    };
};

}  // namespace ZarvoNet::API::Qrux
