/*
 * Gathers a bug report and sends it. Send reads the device, collects the pictures and the written
 * log, has the files made in the background and then passes them on with the request. Write turns
 * log entries into text and masks passwords and similar values in their messages on the way. ToPng
 * shrinks large pictures before they are attached.
 */
#include "game/options/BugReport.h"

#include "engine/core/Background.h"
#include "engine/core/RecentLog.h"
#include "engine/data/Enum.h"
#include "engine/data/Service.h"
#include "engine/draw/Screen.h"
#include "game/backend/GlobalSettings.h"
#include "game/backend/api/Services.h"
#include "game/foundation/BuildInfo.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <string_view>

#include <sys/utsname.h>

using namespace Engine;
using ZarvoNet::ZNFile;
using ZarvoNet::API::Qrux::ReportBug;

namespace {

// What follows one of these words and a sign is left out, up to the end of the value.
constexpr std::array<std::string_view, 6> secretWords{"password",   "token",         "secret",
                                                      "credential", "authorization", "key"};

constexpr std::string_view mask = "***";

// Replaces the account's own password wherever it stands, then masks what follows a secret word
// and a sign. Matching ignores case and also finds a word inside a longer one: "accessToken=abc"
// becomes "accessToken=***".
std::string WithoutSecrets(std::string text) {
    // An empty password must be left out: find would match it everywhere and the loop would not
    // end.
    if (const auto& account = Service<ZarvoNet::GlobalSettings>().credential;
        account && !account->password.empty())
        for (size_t at = 0; (at = text.find(account->password, at)) != std::string::npos; at += mask.size())
            text.replace(at, account->password.size(), mask);
    std::string lowerCase = text;
    std::ranges::transform(text, lowerCase.begin(), [](unsigned char c) { return std::tolower(c); });
    std::string result;
    size_t copied = 0;
    for (size_t i = 0; i < text.size(); ++i)
        for (const std::string_view word : secretWords) {
            if (lowerCase.compare(i, word.size(), word) != 0) continue;
            // In "token": "abc" the quote is skipped, the colon is the sign and the value begins
            // at the a. The bounds keep both positions usable at the end of the text.
            const size_t sign = std::min(text.find_first_not_of("\"' ", i + word.size()), text.size() - 1);
            if (text[sign] != '=' && text[sign] != ':') continue;
            const size_t value = std::min(text.find_first_not_of("\"' ", sign + 1), text.size());
            result.append(text, copied, value - copied) += mask;
            // Goes on at the character that ends the value, which is still copied. A space does
            // not end one, so all of "Bearer abc" is masked.
            copied = i = std::min(text.find_first_of("\"'&,;}\n", value), text.size());
            break;
        }
    return result.append(text, copied);
}

/// Smaller when it would fill the request.
std::string ToPng(Image picture) {
    constexpr size_t largest = 1'500'000;  // bytes
    std::string file = picture.ToPng();
    // How small a PNG gets is known only once it is written, so it is made anew after each
    // halving.
    while (file.size() > largest) {
        picture = picture.Halved(false);
        file = picture.ToPng();
    }
    return file;
}

std::string DescribeDevice(const utsname& system) {
    return std::string(system.sysname) + " " + system.release + ", " + system.machine + ", screen " +
           std::to_string(Screen::width()) + " x " + std::to_string(Screen::height());
}

}  // namespace

bool BugReport::isEmpty() const {
    return screenshots.empty() && (title + expected + actual + steps + description).empty();
}

Promise<> BugReport::Send(Component& listener) const {
    utsname system{};
    uname(&system);
    const ReportBug::Request request{
        .summary = title,
        .fields = {{"Expected result", expected},
                   {"Actual result", actual},
                   {"Steps to reproduce", steps},
                   {"Description/Notes", description},
                   {"Platform.Version", std::string(system.sysname) + "." + BuildInfo::version},
                   {"Device", DescribeDevice(system)}}};
    std::vector<Image> pictures;
    for (const auto& screenshot : screenshots) pictures.push_back(screenshot->image());
    // Holds the pictures and the log by value, so that making the files does not read the report.
    const auto makeFiles = [pictures, log = Write(Log::Recent())] {
        std::vector<ZNFile> files{{"log.txt", log}};
        for (size_t i = 0; i < pictures.size(); ++i)
            files.push_back({"screenshot" + std::to_string(i) + ".png", ToPng(pictures[i])});
        return files;
    };
    const auto files = co_await InBackground(listener, makeFiles);
    co_await ReportBug::SendRequest(listener, request, files);
}

std::string BugReport::Write(const std::deque<Log::Entry>& log) {
    std::string text;
    // Walks from the back, where the newest entry has to be.
    for (auto entry = log.rbegin(); entry != log.rend(); ++entry)
        text += std::string(NameOf(entry->type)) + ": " + WithoutSecrets(entry->message) + "\n\n" +
                entry->stackTrace + "\n";
    return text;
}
