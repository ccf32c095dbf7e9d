#include "server/Call.h"

#include "engine/data/Json.h"
#include "engine/data/JsonText.h"
#include "server/Secrets.h"

#include <algorithm>

namespace BackEnd {
namespace {

bool IsJson(std::string_view text) {
    try {
        Engine::Json::Read<std::optional<Engine::JsonText>>(text);
        return true;
    } catch (const Engine::Json::ParseError&) {
        return false;
    }
}

}  // namespace

const std::string& Call::File(std::string_view name) const {
    const auto file = std::ranges::find(files, name, &ZarvoNet::ZNFile::name);
    if (file == files.end() || file->data.empty())
        throw Refusal(ResponseStatus::WRONG_PARAMETERS, "The file \"" + std::string(name) + "\" is missing");
    if (IsJson(file->data)) throw Refusal(ResponseStatus::WRONG_PARAMETERS, "The file is of the wrong kind");
    return file->data;
}

std::string Call::AddBlob(std::string_view data) {
    const std::string key = Secrets::NewText();
    database.Run("INSERT INTO blobs (key, data) VALUES (?, ?)", key, Bytes{data});
    return key;
}

bool Call::IsPlain(std::string_view text, size_t longest, std::string_view marks) {
    return !text.empty() && text.size() <= longest && std::ranges::all_of(text, [&](char character) {
        return (character >= 'a' && character <= 'z') || (character >= 'A' && character <= 'Z') ||
               (character >= '0' && character <= '9') || marks.find(character) != marks.npos;
    });
}

void Call::CheckText(std::string_view text, std::string_view what, size_t longest) {
    if (text.empty() || text.size() > longest)
        throw Refusal(ResponseStatus::WRONG_PARAMETERS,
                      std::string(what) + (text.empty() ? " is missing" : " is too long"));
}

void Call::CheckCount(size_t count, std::string_view what, size_t most) {
    if (count > most)
        throw Refusal(ResponseStatus::WRONG_PARAMETERS, "There are too many " + std::string(what));
}

User Call::ListUser(std::string id, std::string username, const std::string& avatarKey,
                    ZarvoNet::Authentication authentication) const {
    return {std::move(id), std::move(username), AvatarUrl(avatarKey), authentication};
}

std::string Call::AvatarUrl(const std::string& avatarKey) const {
    return avatarKey.empty() ? "" : address + "avatars/" + avatarKey;
}

}  // namespace BackEnd
