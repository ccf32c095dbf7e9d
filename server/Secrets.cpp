/*
 * Makes random text with OpenSSL's generator, and hashes and compares passwords.
 */
#include "server/Secrets.h"

#include <array>
#include <stdexcept>

#include <openssl/crypto.h>
#include <openssl/rand.h>
#include <openssl/sha.h>

namespace BackEnd::Secrets {

std::string NewText(size_t length) {
    // 32 characters, so that each takes five bits of a byte and all are equally likely.
    constexpr std::string_view characters = "abcdefghijkmnpqrstuvwxyz23456789";
    static_assert(characters.size() == 32);
    std::string text(length, '\0');
    if (RAND_bytes(reinterpret_cast<unsigned char*>(text.data()), static_cast<int>(length)) != 1)
        throw std::runtime_error("There are no random numbers");
    // 256 is eight times 32, so no remainder is favoured: byte 37 gives 5, an "f". Without the
    // cast a signed char could make the index negative.
    for (char& character : text) character = characters[static_cast<unsigned char>(character) % 32];
    return text;
}

std::string HashOf(std::string_view password) {
    std::array<unsigned char, SHA256_DIGEST_LENGTH> hash;
    SHA256(reinterpret_cast<const unsigned char*>(password.data()), password.size(), hash.data());
    // The 32 raw bytes, not hex digits; zero bytes may be among them.
    return {hash.begin(), hash.end()};
}

bool AreEqual(std::string_view one, std::string_view other) {
    // CRYPTO_memcmp reads equally many bytes from both, so the sizes must match first.
    return one.size() == other.size() && CRYPTO_memcmp(one.data(), other.data(), one.size()) == 0;
}

}  // namespace BackEnd::Secrets
