#pragma once

#include <string>

namespace Engine {

/// The text that was copied last, here or in another program. Without a window only this program's own
/// counts.
namespace Clipboard {

std::string text();
void SetText(const std::string& text);

}  // namespace Clipboard
}  // namespace Engine
