/*
 * Gathers pictures in a list as they arrive and keeps the index of the chosen one. The usual
 * picture goes in first, so index 0 stands for it everywhere. The requests for the others share
 * one listener, which is renewed on each showing and cancelled on hiding.
 */
#include "game/account/AvatarChooser.h"

#include "engine/core/Log.h"
#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/input/DroppedFiles.h"
#include "game/backend/GlobalSettings.h"
#include "game/menus/GenericErrorPopup.h"

using namespace Engine;

ENGINE_TYPE(AvatarChooser)

void AvatarChooser::OnShow() {
    CancelableRequest::Renew(*this, request);
    availableAvatars.clear();
    selectedAvatarId = 0;
    AddAvailableAvatar(AvatarManager::defaultAvatar());
    const auto& me = Service<ZarvoNet::GlobalSettings>().credential;
    if (!me) return LoadSocialAvatar();
    const auto own = AvatarManager::GetAvatar(*request, me->userId);
    own.Done(*request, [this](const AvatarManager::Avatar& avatar) {
        if (avatar.hasChosenAvatar) AddAvailableAvatar(avatar);
    });
    // Runs whether the player's own picture came or not, and keeps that one ahead of the social
    // one in the list.
    own.Finally(*request, [this] { LoadSocialAvatar(); });
}

void AvatarChooser::OnHide() {
    if (request) request->CancelRequest();
}

void AvatarChooser::LoadSocialAvatar() {
    AvatarManager::GetSocialAvatar(*request).Done(
        *request, [this](const AvatarManager::Avatar& avatar) { AddAvailableAvatar(avatar); });
}

void AvatarChooser::OnFrame() {
    for (const std::string& file : DroppedFiles::all()) LoadFile(file);
}

void AvatarChooser::LoadFile(const std::string& file) {
    const auto reading = AvatarManager::ReadPicture(*request, file);
    reading.Done(*request, [this](const AvatarManager::Avatar& avatar) {
        AddAvailableAvatar(avatar);
        // A picture that he has just dropped is selected even if he had chosen another one before.
        SelectAvatarImage(availableAvatars.size() - 1);
    });
    reading.Fail(*request, [](const Failure& failure) {
        Log::Warning("The picture was not taken: " + failure.message);
        GenericErrorPopup::Open()->Init(Localisation::Text("Menus/Avatar/NoPicture"),
                                        Localisation::Text("Menus/Avatar/NoPictureDetails"));
    });
}

void AvatarChooser::AddAvailableAvatar(const AvatarManager::Avatar& avatar) {
    availableAvatars.push_back(avatar);
    const bool hasChoice = availableAvatars.size() > 1;
    leftButton->SetActive(hasChoice);
    rightButton->SetActive(hasChoice);
    // The first picture after the usual one is shown at once, and later ones do not push it away.
    // For the usual one itself this selects index 0 and so fills the image.
    if (isDefaultAvatarSelected()) SelectAvatarImage(availableAvatars.size() - 1);
}

void AvatarChooser::SelectAvatarImage(size_t index) {
    // Wraps around at both ends: with 3 pictures, left from 0 comes in as 2, and right from 2
    // comes in as 3 and becomes 0. The list must not be empty.
    selectedAvatarId = index % availableAvatars.size();
    avatarImage->texture = availableAvatars[selectedAvatarId].texture;
}

Promise<> AvatarChooser::UploadAvatar(Component& listener) const {
    const AvatarManager::Avatar& chosen = availableAvatars.at(selectedAvatarId);
    if (isDefaultAvatarSelected()) return AvatarManager::ClearAvatar(listener);
    // This is the picture that he already has on the server, so there is nothing to send.
    if (chosen.hasChosenAvatar) return Promise<>::Resolved();
    return AvatarManager::UploadAvatar(listener, chosen.texture);
}
