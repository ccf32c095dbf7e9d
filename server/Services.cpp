#include "game/backend/api/Services.h"

#include "engine/core/Files.h"
#include "game/backend/api/Unsent.h"
#include "game/foundation/TimeUtil.h"
#include "server/GameData.h"
#include "server/Operations.h"
#include "server/Secrets.h"

#include <algorithm>
#include <fstream>

namespace BackEnd {
namespace {

using namespace ZarvoNet::API::Qrux;
using For = Operations::For;

// The file may be changed while the server runs.
void GiveConfiguration(Call&, const GetRemoteConfiguration::Request&,
                       GetRemoteConfiguration::Response& answer) {
    Engine::Json::Read(Engine::ReadFile(GameData::File("RemoteConfiguration.json")), answer.values);
}

// --- Events

constexpr uintmax_t largestLog = 100 << 20;  // in bytes; the one before it is kept too

struct LogLine {
    int64_t arrival;
    std::string userId;
    std::string run;
    ReportEvents::Event event;

    ENGINE_DESCRIBE(LogLine, (), arrival, userId, run, event)
};

void AppendToLog(const std::filesystem::path& file, const std::string& lines) {
    std::error_code error;
    if (std::filesystem::file_size(file, error) > largestLog && !error)
        std::filesystem::rename(file, file.string() + ".old");
    std::ofstream log(file, std::ios::app | std::ios::binary);
    using std::filesystem::perms;
    permissions(file, perms::owner_read | perms::owner_write);  // before there is anything in a new one
    log << lines << std::flush;
    if (!log) throw std::runtime_error("The log of events cannot be written");
}

void LogEvents(Call& call, const ReportEvents::Request& request, ReportEvents::Response&) {
    Call::CheckText(request.run, "The run");
    Call::CheckCount(request.events.size(), "events", 1000);
    std::string lines;
    for (ReportEvents::Event event : request.events) {
        Call::CheckText(event.name, "An event's name");
        // JSON has line breaks between its words alone.
        std::erase_if(event.parameters.text,
                      [](char character) { return character == '\n' || character == '\r'; });
        lines += Engine::Json::Write(LogLine{call.now, call.userId, request.run, event},
                                     Engine::Json::Dialect::Wire) +
                 '\n';
    }
    AppendToLog(call.folder / "events.jsonl", lines);
}

// --- Faults

constexpr std::ptrdiff_t mostReports = 500;  // whoever has read some deletes their folders

void StoreBug(Call& call, const ReportBug::Request& request, ReportBug::Response& answer) {
    Call::CheckText(request.summary, "The summary", 1000);
    Call::CheckCount(request.fields.size(), "fields", 50);
    const std::filesystem::path reports = call.folder / "reports";
    std::error_code noneYet;
    if (std::distance(std::filesystem::directory_iterator(reports, noneYet), {}) >= mostReports)
        throw Refusal(ResponseStatus::FAILED, "There are too many reports already");
    if (!request.uploaded) return call.AskForFiles(answer);

    const std::string date = Utils::TimeUtil::ServerMillisToDateTime(call.now).ToText("yyyy-MM-dd-HH-mm-ss-");
    const std::filesystem::path report = reports / (date + Secrets::NewText(6));
    std::string text = request.summary + "\n";
    for (const auto& [name, value] : request.fields) text += "\n" + name + ":\n" + value + "\n";
    call.File("log.txt");
    for (const ZarvoNet::ZNFile& file : call.files)
        if (file.name == "log.txt" ||
            std::ranges::find(ReportBug::optionalFiles, file.name) != ReportBug::optionalFiles.end())
            Engine::ReplaceFile(report / file.name, file.data);
    Engine::ReplaceFile(report / "report.txt", text);
}

// --- Bikes

// Each tier has one, and none has to wait for its day.
void ListBikes(Call&, const GetBikeUnlockDates::Request&, GetBikeUnlockDates::Response& answer) {
    constexpr std::string_view start = "whole_bike_t";
    for (const auto& cells : GameData::ReadTable("Full Bike Part Sets Rewards.csv", 8))
        if (cells[0].starts_with(start))
            answer.bikeUnlockDates.push_back({.id = cells[0],
                                              .bikeTier = std::stoi(cells[0].substr(start.size())),
                                              .bikeNumberInTier = 1});
}

}  // namespace

void AddServiceOperations(Operations& operations) {
    operations.Read<GetBikeUnlockDates>(For::Everybody, ListBikes);
    operations.Read<GetRemoteConfiguration>(For::Everybody, GiveConfiguration);
    operations.Change<ReportEvents>(For::Everybody, LogEvents);
    operations.Change<ReportBug>(For::Everybody, StoreBug);
}

}  // namespace BackEnd
