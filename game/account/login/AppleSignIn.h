#pragma once

#include <string>

/// The Apple ID that was last used on this device.
namespace ZarvoNet::AppleSignIn {

inline constexpr bool isSupported = false;

std::string appleId();  ///< empty when there is none
std::string email();

void SaveCredentials(const std::string& appleId, const std::string& email, bool saveToDisk);
void DeleteCredentials();

}  // namespace ZarvoNet::AppleSignIn
