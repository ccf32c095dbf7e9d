/*
 * Turns the text of a table into typed cells. Read sets up the line reader and runs the callback;
 * there ReadHeadings maps headings to indices, ReadNextLine refills `posts`, and At and the
 * getters move `currentPostIndex` over them. The getters draw their cell from NextPost, and `line`
 * and `currentPostIndex` also make up the place that an error names.
 */
#include "game/foundation/CSVReaderStreamingAssets.h"

#include "engine/core/Log.h"
#include "engine/data/FormatError.h"
#include "game/foundation/FileUtil.h"
#include "game/foundation/StringExt.h"

#include <algorithm>

using namespace StringExt;

namespace {

bool IsDigit(char c) {
    return c >= '0' && c <= '9';
}

int LeadingNumber(std::string_view text) {
    const size_t length = std::min(text.find_first_not_of("0123456789"), text.size());
    return length > 0 ? ToInt(text.substr(0, length)) : 0;
}

}  // namespace

CSVReaderStreamingAssets::CSVReaderStreamingAssets(std::string tableName, int maxPostsPerline)
    : fileName(std::move(tableName)), posts(maxPostsPerline) {}

Engine::Promise<> CSVReaderStreamingAssets::LoadFile(Engine::Component& listener,
                                                     std::function<void()> afterLoading) {
    return Utils::FileUtil::LoadStreamingAsset(listener, fileName)
        .Then(listener, [this, afterLoading](const std::string& text) { Read(text, afterLoading); });
}

void CSVReaderStreamingAssets::Read(std::string text, const std::function<void()>& afterLoading) {
    // The reader exists only while the callback runs; before and after that, ReadNextLine returns
    // false.
    reader.emplace(std::move(text));
    try {
        afterLoading();
    } catch (const std::exception& error) {
        reader.reset();
        throw Engine::FormatError(place() + ": " + error.what());
    }
    reader.reset();
}

void CSVReaderStreamingAssets::ReadHeadings(int lines) {
    for (int i = 0; i < lines; ++i) ReadNextLine();
    // The headings come from the line read last. A second cell with the same heading empties the
    // entry instead of replacing it, so At can tell a doubled heading from a missing one.
    for (size_t i = 0; i < posts.size(); ++i)
        if (const auto [column, isNew] = columns.try_emplace(posts[i], i); !isNew) column->second.reset();
}

CSVReaderStreamingAssets& CSVReaderStreamingAssets::At(std::string_view heading) {
    currentPostIndex = 0;
    const auto column = columns.find(heading);
    if (column == columns.end())
        throw Engine::FormatError("There is no column \"" + std::string(heading) + '"');
    if (!column->second)
        throw Engine::FormatError("There are two columns \"" + std::string(heading) + '"');
    currentPostIndex = *column->second;
    return *this;
}

bool CSVReaderStreamingAssets::ReadNextLine() {
    // Counted before reading, so that an error from the reader, such as too many cells, names the
    // line it is in; the end of the table takes the step back.
    ++line;
    currentPostIndex = 0;
    if (reader && reader->ReadNextLine(posts)) return true;
    --line;
    return false;
}

std::string CSVReaderStreamingAssets::place() const {
    std::string text = fileName + ", line " + std::to_string(line + 1);
    if (currentPostIndex > 0) text += ", cell " + std::to_string(currentPostIndex);
    return text;
}

// The reference points into `posts`, so its text holds only until the next line is read.
const std::string& CSVReaderStreamingAssets::NextPost(const char* errorPrefix) {
    if (EndOfRow()) {
        const std::string message = errorPrefix + ("currentPostIndex:" + std::to_string(currentPostIndex)) +
                                    ", posts.length:" + std::to_string(posts.size());
        Engine::Log::Error(message);
        throw std::out_of_range(message);
    }
    return posts[currentPostIndex++];
}

std::string CSVReaderStreamingAssets::GetNextString(std::string_view defaultValue) {
    const std::string& post = NextPost("Out Of Bounds: ");
    return post.empty() ? std::string(defaultValue) : post;
}

int CSVReaderStreamingAssets::GetNextInt(int defaultValue) {
    const std::string& post = NextPost();
    return post.empty() ? defaultValue : ToInt(post);
}

float CSVReaderStreamingAssets::GetNextFloat(float defaultValue) {
    const std::string& post = NextPost();
    return post.empty() ? defaultValue : ToFloat(post);
}

Engine::Decimal CSVReaderStreamingAssets::GetNextDecimal(const Engine::Decimal& defaultValue) {
    const std::string& post = NextPost();
    if (post.empty()) return defaultValue;
    const auto value = Engine::Decimal::Parse(Trim(post));
    if (!value) throw Engine::FormatError('"' + post + "\" is not a decimal number");
    return *value;
}

int CSVReaderStreamingAssets::GetNextPercentageInt(int defaultValue) {
    const std::string_view number = Trim(NextPost(), "%");
    return number.empty() ? defaultValue : ToInt(number);
}

double CSVReaderStreamingAssets::GetNextPercentageDouble(double defaultValue) {
    const std::string_view number = Trim(NextPost(), "%");
    return number.empty() ? defaultValue : ToDouble(number);
}

// A result equal to the default stays without the prefix, also when the cell itself holds that
// text.
std::string CSVReaderStreamingAssets::GetNextLocalizationKey(std::string_view defaultValue) {
    const std::string key = GetNextString(defaultValue);
    return key == defaultValue ? key : "CSV/" + key;
}

Engine::Colour CSVReaderStreamingAssets::GetNextColor() {
    const std::string& post = NextPost();
    // The minimum keeps the unsigned subtraction from wrapping. "ff" becomes "0000ff"; a post of
    // seven characters gets no zeros and fails the length check.
    const std::string digits = std::string(6 - std::min<size_t>(post.size(), 6), '0') + post;
    if (digits.size() > 6 || digits.find_first_not_of("0123456789abcdefABCDEF") != digits.npos)
        throw Engine::FormatError('"' + post + "\" is not a colour");
    return Engine::Colour::Parse('#' + digits, Engine::Colour::black);
}

bool CSVReaderStreamingAssets::GetNextBool() {
    const std::string post = ToLower(NextPost());
    return post == "true" || post == "yes" || post == "y";
}

Engine::TimeSpan CSVReaderStreamingAssets::GetNextTimeSpan() {
    const std::string post = ToLower(NextPost());
    int hours = NumberBefore(post, 'h').value_or(0), minutes = NumberBefore(post, 'm').value_or(0);
    if (hours == 0 && minutes == 0) {
        hours = NumberBefore(post, ':').value_or(0);
        // For "1:45" the hours are the 1 before the colon and the minutes the 45 after it. Without
        // a colon the start becomes the length, so nothing is left and the minutes are 0. In an
        // empty post size() - 1 wraps around, and the added 1 brings it back to 0.
        minutes = LeadingNumber(post.substr(std::min(post.find(':'), post.size() - 1) + 1));
    }
    return Engine::TimeSpan::Hours(hours) + Engine::TimeSpan::Minutes(minutes);
}

// A dash counts only between digits, spaces aside, so "10 - 20" is a range and "-5" is not. With
// no cell left, at() raises std::out_of_range.
bool CSVReaderStreamingAssets::IsRangeInt() const {
    const std::string_view post = posts.at(currentPostIndex);
    for (size_t dash = post.find('-'); dash != post.npos; dash = post.find('-', dash + 1)) {
        const std::string_view before = Trim(post.substr(0, dash)), after = Trim(post.substr(dash + 1));
        if (!before.empty() && IsDigit(before.back()) && !after.empty() && IsDigit(after.front()))
            return true;
    }
    return false;
}

glm::ivec2 CSVReaderStreamingAssets::GetNextRangeInt() {
    const std::string_view post = NextPost();
    // Splits at the first dash, "10-20" into 10 and 20. The minimums keep both substr calls inside
    // the text when there is no dash.
    const size_t dash = std::min(post.find('-'), post.size());
    return {ToInt(post.substr(0, dash)), ToInt(post.substr(std::min(dash + 1, post.size())))};
}
