/*
 * Gives a promise for a group of assets and, where the player has to wait, a popup that follows
 * the download. The static functions settle the promise at once or leave it to Wait, which opens
 * the popup. From then on OnFrame polls the group's record and resolves the promise, unless
 * OnClickCancel rejects it first. Both set isDisabled, so that only one of them settles it.
 */
#include "game/menus/DownloadAssets.h"

#include "engine/core/Application.h"
#include "engine/data/Localisation.h"
#include "engine/data/Service.h"
#include "engine/data/Type.h"
#include "engine/math/Scalar.h"

using namespace Engine;

ENGINE_TYPE(DownloadAssets)

Promise<> DownloadAssets::EnsureDownloadCompleted(Component& listener, AssetBundleGroup group,
                                                  bool showPopup) {
    const auto& record = Service<AddressableAssetManager>().GetDownloadProgress(group);
    if (!record.hasDownloaded && !record.isDownloadingAssets)
        AddressableAssetManager::DownloadDependencies(listener, group);
    // The record is a reference, so this also sees what the call above may have changed in it.
    if (record.hasDownloaded) return Promise<>::Resolved();
    return showPopup ? Wait(group) : Promise<>::Rejected({});
}

Promise<> DownloadAssets::FinishStartedDownload(Component&, AssetBundleGroup group) {
    const auto& record = Service<AddressableAssetManager>().GetDownloadProgress(group);
    if (record.hasDownloaded) return Promise<>::Resolved();
    return record.isDownloadingAssets ? Wait(group) : Promise<>::Rejected({});
}

Promise<> DownloadAssets::Wait(AssetBundleGroup group) {
    DownloadAssets& popup = *Open();
    // The group has to be set before record() is used, which looks it up.
    popup.group = group;
    popup.Reset();
    // Reset has emptied the bar. A download that is already half done starts at 0.5 instead of
    // creeping up from 0.
    popup.progressBar->value = popup.record().progress;
    return popup.deferred.promise();
}

AddressableAssetManager::GroupDownloadProgress& DownloadAssets::record() const {
    return Service<AddressableAssetManager>().GetDownloadProgress(group);
}

void DownloadAssets::Reset() {
    // Lies below every percentage, so that even 0 is written in the next frame.
    lastProgress = -1;
    progressBar->value = 0;
    ShowError(false);
}

void DownloadAssets::ShowError(bool isError) {
    errorRoot->SetActive(isError);
    progressRoot->SetActive(!isError);
}

void DownloadAssets::ShowPercentage(int percentage) {
    progressText->text = Localisation::Text("General/Percentage", {{"0", std::to_string(percentage)}});
}

void DownloadAssets::OnFrame() {
    if (isDisabled) return;
    if (record().hasDownloaded) {
        isDisabled = true;
        progressBar->value = 1;
        ShowPercentage(100);
        Close();
        deferred.Resolve();
        return;
    }
    // A group that is neither there nor on its way counts as an error. This is asked anew in each
    // frame, so the progress comes back once a retry is running.
    ShowError(!record().isDownloadingAssets);
    constexpr double fastestFill = 0.25;  // of the bar in a second, so that short downloads are seen, too
    const double step = fastestFill * Application::Current().clock.steadyFrameTime;
    progressBar->value = MoveTowards(progressBar->value, record().progress, static_cast<float>(step));
    const int percentage = RoundToInt(progressBar->value * 100);
    // The text changes only when the whole number rises, not in every frame.
    if (percentage <= lastProgress) return;
    lastProgress = percentage;
    ShowPercentage(percentage);
}

void DownloadAssets::OnClickRetry() {
    if (isDisabled || record().isDownloadingAssets) return;
    // Reset follows the new start, so the bar and the percentage begin again from nothing.
    AddressableAssetManager::DownloadDependencies(*this, group);
    Reset();
}

void DownloadAssets::OnClickCancel() {
    // Sets the flag and asks for its old value in one step: a second click, or one after the
    // download has finished, does nothing. The download itself is not stopped here.
    if (std::exchange(isDisabled, true)) return;
    Close();
    deferred.Reject({});
}
