#pragma once

/// Help for players: pages that open in the browser.
namespace HelpManager {

/// What players ask most, with answers.
void ShowFAQs();
/// How to reach whoever can help.
void ShowSupport();

}  // namespace HelpManager
