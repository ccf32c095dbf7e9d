#pragma once

#include <optional>
#include <string>
#include <string_view>

/// What a valid race time is, in seconds, and how it is written.
namespace Utils::RaceTimeUtil {

inline constexpr float maxReplaySeconds = 900;
inline constexpr float maxOverallSeconds = 86400;
inline constexpr const char* defaultInvalidScoreText = "N/A";
inline constexpr const char* defaultTimeFormat = "{0}:{1:D2}.{2:D3}";

/// Above 0 and at most maxReplaySeconds; for times over several tracks at most maxOverallSeconds.
bool IsValid(std::optional<float> time);
bool IsValidOverall(std::optional<float> time);
/// Whether a time beats the old one; a first time always does.
bool IsNewTimeValidAndBetter(std::optional<double> oldTime, std::optional<double> newTime);

/// Fills a format with whole minutes {0}, seconds {1} and milliseconds {2}.
std::string FormatTime(float time, std::string_view format);
/// The same, or the other text when the time is not valid.
std::string FormatTime(std::optional<float> time, std::string_view invalidScoreText, std::string_view format);
std::string FormatOverallTime(std::optional<float> time, std::string_view invalidScoreText,
                              std::string_view format);
/// The same with the default texts.
std::string FormatTime(std::optional<double> time);

/// Write a running clock as "MM:SS.mmm" and "MM:SS" into a text that the caller keeps, without allocating.
/// From 100 minutes on it stays at its end.
void FormatTimeFast(float time, std::string& output);
void FormatShortTimeFast(float time, std::string& output);

/// By how much the first time is longer: "+0.25", "-1.30". A gap below 0.01 gets the decimals that it needs
/// to show. Empty when a time is missing.
std::string FormatTimeDiff(std::optional<float> time1, std::optional<float> time2);
/// The same in red when the first time is longer, else in green.
std::string FormatTimeDiffColored(std::optional<float> time1, std::optional<float> time2);

}  // namespace Utils::RaceTimeUtil
