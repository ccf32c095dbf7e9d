#pragma once

#include <string_view>

/// Help for players: pages that open in the browser. Who has none is told where they are.
namespace HelpManager {

/// One of Pages.
void ShowPage(std::string_view name);
/// What players ask most, with answers.
void ShowFAQs();
/// How to reach whoever can help.
void ShowSupport();

}  // namespace HelpManager
