#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

/// Main menu, map, garage, store and gear bags as players see them.
namespace ShopScreens {

/// "new" has what everybody begins with, "rich" has money too, "all" owns everything that there is.
inline const std::vector<std::string> players{"new", "rich", "all"};

/// Lets such a player come to the main menu of a fresh application.
void Start(std::string_view player, const std::string& language);

struct View {
    std::string name;
    std::function<void()> open;
};
/// In the order in which they can be opened, each when no popup is left.
std::vector<View> All();

}  // namespace ShopScreens
