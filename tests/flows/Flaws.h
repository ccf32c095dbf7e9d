#pragma once

#include <string>
#include <vector>

/// What a player would stumble over on the screen as it is, one line for each: texts that are cut off, cross
/// each other or an icon, or stand out of their plates, and controls that are beyond the edge or below
/// something. In a race it knows the names over the riders, and in a lesson what the crew chief speaks about.
std::vector<std::string> FindFlaws();
