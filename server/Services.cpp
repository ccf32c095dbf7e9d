/*
 * Adds the operations that list bikes, give the remote configuration, log events and store bug
 * reports. AddServiceOperations ties each request type to its handler. The last two write below
 * the call's folder, to one growing log and to one folder for each report, and both first take the
 * bytes they are about to write from the same allowance.
 */
#include "game/backend/api/Services.h"

#include "engine/core/Files.h"
#include "game/backend/api/Unsent.h"
#include "game/foundation/TimeUtil.h"
#include "server/GameData.h"
#include "server/Operations.h"
#include "server/RemoteValues.h"
#include "server/Secrets.h"

#include <algorithm>
#include <fstream>
#include <map>
#include <memory>
#include <ranges>

namespace BackEnd {
namespace {

using namespace ZarvoNet::API::Qrux;
using For = Operations::For;

// --- Events

constexpr uintmax_t largestLog = 100 << 20;  // in bytes; the one before it is kept too

// One line of the event log. The arrival is the server's time in milliseconds, taken from the call
// and not from the client.
struct LogLine {
    int64_t arrival;
    std::string userId;
    std::string run;
    ReportEvents::Event event;

    ENGINE_DESCRIBE(LogLine, (), arrival, userId, run, event)
};

void AppendToLog(const std::filesystem::path& file, const std::string& lines) {
    std::error_code error;
    // When the size cannot be read, as for a missing file, file_size gives the largest number
    // there is, so the error must be checked too. The size is tested before the new lines are
    // added, so a log can outgrow the limit by one batch. Renaming replaces the previous old log.
    if (std::filesystem::file_size(file, error) > largestLog && !error)
        std::filesystem::rename(file, file.string() + ".old");
    std::ofstream log(file, std::ios::app | std::ios::binary);
    using std::filesystem::perms;
    permissions(file, perms::owner_read | perms::owner_write);  // before there is anything in a new one
    // Flushing here lets the check below see a failed write, which would otherwise show only when
    // the stream closes.
    log << lines << std::flush;
    if (!log) throw std::runtime_error(file.string() + " cannot be written");
}

void LogEvents(Call& call, const ReportEvents::Request& request, ReportEvents::Response&) {
    Call::CheckText(request.run, "The run");
    Call::CheckCount(request.events.size(), "events", 1000);
    std::string lines;
    // A copy, because its parameters are changed below.
    for (ReportEvents::Event event : request.events) {
        Call::CheckText(event.name, "An event's name");
        // JSON has line breaks between its words alone.
        std::erase_if(event.parameters.text,
                      [](char character) { return character == '\n' || character == '\r'; });
        lines += Engine::Json::Write(LogLine{call.now, call.userId, request.run, event},
                                     Engine::Json::Dialect::Wire) +
                 '\n';
    }
    // Counts the finished lines, with user id and line breaks, rather than the request.
    call.TakeFrom(call.allowances.reports, std::ssize(lines));
    AppendToLog(call.folder / "events.jsonl", lines);
}

// --- Faults

constexpr uintmax_t mostReports = 500;         // whoever has read some deletes their folders
constexpr uintmax_t roomForReports = 1 << 30;  // in bytes

// "2026-12-24-13-30-00-SENDER-RANDOM": so the oldest comes first, and the sender is known.
constexpr std::string_view dateFormat = "yyyy-MM-dd-HH-mm-ss-";

// The five letters come from a hash of the sender's network, so reports from one network share
// them and MakeRoom can group them without the address being in the name. A hash byte of 27 gives
// 1, a "b".
std::string NewName(Call& call) {
    std::string sender;
    for (const unsigned char byte : Secrets::HashOf(Allowances::NetworkOf(call.client)).substr(0, 5))
        sender += static_cast<char>('a' + byte % 26);
    return Utils::TimeUtil::ServerMillisToDateTime(call.now).ToText(dateFormat) + sender + '-' +
           Secrets::NewText(6);
}

// However small it is, there is not room for more than so many.
uintmax_t RoomOf(const std::filesystem::path& report) {
    uintmax_t bytes = 0;
    for (const auto& file : std::filesystem::directory_iterator(report)) bytes += file.file_size();
    // The least is 1073741824 / 500 = 2147483 bytes. 500 small reports thus count as 1073741500
    // and fit, while one more exceeds the room.
    return std::max(bytes, roomForReports / mostReports);
}

// Where there are too many reports, the sender whose reports take most of it loses his oldest one.
void MakeRoom(const std::filesystem::path& folder) {
    const auto senderOf = [](const std::filesystem::path& report) {
        const std::string name = report.filename();
        // The date takes as many characters as its format, 20, and the sender's five follow. A
        // shorter name yields an empty sender instead of an exception from substr.
        return name.substr(std::min(dateFormat.size(), name.size()), 5);
    };
    // Sorted by path, and the names begin with the date, so the first match for a sender is his
    // oldest report.
    std::map<std::filesystem::path, uintmax_t> reports;
    std::map<std::string, uintmax_t> senders;
    uintmax_t all = 0;
    for (const auto& report : std::filesystem::directory_iterator(folder)) {
        if (!report.is_directory()) continue;
        const uintmax_t room = reports[report.path()] = RoomOf(report.path());
        senders[senderOf(report.path())] += room;
        all += room;
    }
    // The total stays the sum over the senders, and each sender's that of his remaining reports.
    // While it is above the limit, the largest sender therefore still has a report to find. He is
    // chosen anew each time: with 700 MiB for one and 500 for another, the first loses a report of
    // 200, and at 1000 of 1024 the loop ends.
    while (all > roomForReports) {
        const auto most = std::ranges::max_element(senders, {}, [](const auto& one) { return one.second; });
        const auto oldest = std::ranges::find_if(
            reports, [&](const auto& one) { return senderOf(one.first) == most->first; });
        all -= oldest->second;
        most->second -= oldest->second;
        // Must come before erase, which destroys the path that is used here.
        remove_all(oldest->first);
        reports.erase(oldest);
    }
}

// Works in two rounds: a request that is not marked as uploaded is only answered with a demand for
// files, and the next one brings them and is stored.
void StoreBug(Call& call, const ReportBug::Request& request, ReportBug::Response& answer) {
    Call::CheckText(request.summary, "The summary", 1000);
    Call::CheckCount(request.fields.size(), "fields", 50);
    if (!request.uploaded) return call.AskForFiles(answer);

    const std::filesystem::path reports = call.folder / "reports", report = reports / NewName(call);
    std::string text = request.summary + "\n";
    for (const auto& [name, value] : request.fields) text += "\n" + name + ":\n" + value + "\n";
    call.File("log.txt");
    // Files with other names are neither counted nor stored. The names become part of a path
    // below, so only these known ones get there. The view copies nothing and filters again in each
    // loop.
    auto files =
        call.files | std::views::filter([](const ZarvoNet::ZNFile& file) {
            return file.name == "log.txt" || std::ranges::count(ReportBug::optionalFiles, file.name) > 0;
        });
    int64_t bytes = std::ssize(text);
    for (const ZarvoNet::ZNFile& file : files) bytes += std::ssize(file.data);
    call.TakeFrom(call.allowances.reports, bytes);
    for (const ZarvoNet::ZNFile& file : files) Engine::ReplaceFile(report / file.name, file.data);
    // Written after the attached files, so a folder that has it has been through all of them.
    Engine::ReplaceFile(report / "report.txt", text);
    // Runs once the new report is on the disk, so that it counts as well; it may even be the one
    // that goes.
    MakeRoom(reports);
}

// --- Bikes

// Each tier has one, and none has to wait for its day.
void ListBikes(Call&, const GetBikeUnlockDates::Request&, GetBikeUnlockDates::Response& answer) {
    // What follows this in the first cell is the tier: "whole_bike_t3" gives 3. With no number
    // there, std::stoi raises an exception.
    constexpr std::string_view start = "whole_bike_t";
    for (const auto& cells : GameData::ReadTable("Full Bike Part Sets Rewards.csv", 8))
        if (cells[0].starts_with(start))
            answer.bikeUnlockDates.push_back({.id = cells[0],
                                              .bikeTier = std::stoi(cells[0].substr(start.size())),
                                              .bikeNumberInTier = 1});
}

}  // namespace

void AddServiceOperations(Operations& operations, const std::filesystem::path& folder) {
    operations.Read<GetBikeUnlockDates>(For::Everybody, ListBikes);
    // Shared, because the handler keeps it after this function has returned; each request asks it
    // for the values again.
    const auto configuration = std::make_shared<RemoteValues>(folder);
    configuration->Give();  // tells of a fault at once
    operations.Read<GetRemoteConfiguration>(
        For::Everybody,
        [configuration](Call&, const GetRemoteConfiguration::Request&,
                        GetRemoteConfiguration::Response& answer) { answer.values = configuration->Give(); });
    operations.Change<ReportEvents>(For::Everybody, LogEvents);
    operations.Change<ReportBug>(For::Everybody, StoreBug);
}

}  // namespace BackEnd
