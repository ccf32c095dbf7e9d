#pragma once

#include <cstddef>
#include <string>
#include <string_view>

/// Ids that nobody can guess, and passwords.
namespace BackEnd::Secrets {

/// Letters and digits that nobody can foresee. 20 of them never meet twice.
std::string NewText(size_t length = 20);

/// What is kept of a password. The server makes all passwords itself, long ones, so a plain hash is enough.
std::string HashOf(std::string_view password);

/// Compares two hashes in a time that tells nothing about them.
bool AreEqual(std::string_view one, std::string_view other);

}  // namespace BackEnd::Secrets
