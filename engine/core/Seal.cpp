/*
 * Turns a short secret into a line of text and back with AES-256-GCM from OpenSSL. The text is a
 * prefix followed by the hexadecimal digits of nonce, tag and encrypted bytes, in that order, on
 * which Close and Open must agree. The key stands in two files; Open tries both, so one damaged
 * file does not cost the secrets.
 */
#include "engine/core/Seal.h"

#include <array>
#include <memory>
#include <stdexcept>
#include <utility>

#include <openssl/evp.h>
#include <openssl/rand.h>

namespace Engine {
namespace {

constexpr std::string_view prefix = "sealed:";
constexpr size_t keySize = 32, nonceSize = 12, tagSize = 16;

unsigned char* Bytes(std::string& text) {
    return reinterpret_cast<unsigned char*>(text.data());
}
const unsigned char* Bytes(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}

std::string RandomBytes(size_t count) {
    std::string bytes(count, '\0');
    if (RAND_bytes(Bytes(bytes), static_cast<int>(count)) != 1)
        throw std::runtime_error("There are no random numbers");
    return bytes;
}

std::string ToHexadecimal(std::string_view bytes) {
    // One character more than the digits, for the null that OpenSSL writes behind them; pop_back
    // takes it off again. 28 bytes give 56 digits.
    std::string text(bytes.size() * 2 + 1, '\0');
    OPENSSL_buf2hexstr_ex(text.data(), text.size(), nullptr, Bytes(bytes), bytes.size(), '\0');
    text.pop_back();
    return text;
}

std::string FromHexadecimal(const std::string& text) {
    std::string bytes(text.size() / 2, '\0');
    // Text that is not hexadecimal gives no bytes at all, which Open then finds too short.
    if (OPENSSL_hexstr2buf_ex(Bytes(bytes), bytes.size(), nullptr, text.c_str(), '\0') != 1) bytes.clear();
    return bytes;
}

// AES-256 in Galois/counter mode, either way. The tag is made when closing and asked for when opening; false
// when it does not fit.
bool Crypt(bool isClosing, std::string_view key, std::string_view nonce, std::string_view from,
           std::string& to, std::string& tag) {
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(),
                                                                                  &EVP_CIPHER_CTX_free);
    to.assign(from.size(), '\0');
    int length = 0;
    // The first step that fails ends the chain. The key's size is checked first, because OpenSSL
    // reads 32 bytes from the pointer whatever the file held. The tag must be set before the final
    // step, which compares it, and can be fetched only after that step. When opening fails there,
    // the output already holds unverified bytes.
    return key.size() == keySize &&
           EVP_CipherInit_ex(context.get(), EVP_aes_256_gcm(), nullptr, Bytes(key), Bytes(nonce),
                             isClosing) &&
           (isClosing || EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_SET_TAG, tagSize, tag.data())) &&
           EVP_CipherUpdate(context.get(), Bytes(to), &length, Bytes(from), static_cast<int>(from.size())) &&
           EVP_CipherFinal_ex(context.get(), Bytes(to) + length, &length) &&
           (!isClosing || EVP_CIPHER_CTX_ctrl(context.get(), EVP_CTRL_GCM_GET_TAG, tagSize, tag.data()));
}

}  // namespace

std::string Seal::Close(std::string_view secret) const {
    if (!std::filesystem::exists(keyFile)) {
        ReplaceFile(keyFile, RandomBytes(keySize));
        KeepCopy(keyFile, copyFile);
    }
    // A new nonce for each text: two texts under the same key and nonce would reveal how their
    // contents differ.
    const std::string nonce = RandomBytes(nonceSize);
    std::string tag(tagSize, '\0'), closed;
    if (!Crypt(true, ReadFile(keyFile), nonce, secret, closed, tag))
        throw std::runtime_error("A secret cannot be sealed with " + keyFile.string());
    return std::string(prefix) + ToHexadecimal(nonce + tag + closed);
}

std::string Seal::Open(std::string_view sealed) const {
    // Expects a text that isSealed accepts: the first 7 characters are cut off without being
    // compared.
    const std::string bytes = FromHexadecimal(std::string(sealed.substr(prefix.size())));
    std::string secret;
    const auto opens = [&](const std::filesystem::path& key) {
        if (bytes.size() < nonceSize + tagSize || !std::filesystem::exists(key)) return false;
        std::string tag = bytes.substr(nonceSize, tagSize);
        const std::string_view nonce = std::string_view(bytes).substr(0, nonceSize);
        return Crypt(false, ReadFile(key), nonce, std::string_view(bytes).substr(nonceSize + tagSize), secret,
                     tag);
    };
    for (const auto& [key, other] : {std::pair(keyFile, copyFile), std::pair(copyFile, keyFile)}) {
        if (!opens(key)) continue;
        // Reached only with a key that has just opened the text, so a damaged file is not taken as
        // the source for the other one.
        if (!std::filesystem::exists(other) || ReadFile(other) != ReadFile(key)) KeepCopy(key, other);
        return secret;
    }
    throw std::runtime_error("A sealed secret cannot be opened with " + keyFile.string());
}

bool Seal::isSealed(std::string_view text) {
    return text.starts_with(prefix);
}

}  // namespace Engine
