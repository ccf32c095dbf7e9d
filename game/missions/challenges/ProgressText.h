#pragma once

#include <string>

/// How the progress of goals and challenges is written.
namespace ProgressText {

/// "1/3", for a share of a number of things.
std::string OfCount(float progress, int count);
/// "1.0/2.5", for a share of some seconds.
std::string OfSeconds(float progress, float seconds);
/// "2.5"
std::string Seconds(float seconds);

}  // namespace ProgressText
