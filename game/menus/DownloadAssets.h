#pragma once

#include "engine/core/Promise.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "game/menus/Popup.h"
#include "game/services/AddressableAssetManager.h"

/// Lets screens wait for content that has not come yet, and shows the player how far it is:
///
///     co_await DownloadAssets::EnsureDownloadCompleted(*this, AssetBundleGroup::main);
class DownloadAssets : public Popup<DownloadAssets> {
public:
    /// Resolves when the group is there, and is rejected when the player does not want to wait. Without the
    /// popup it is rejected at once when something is missing, and the download goes on.
    static Engine::Promise<> EnsureDownloadCompleted(Engine::Component& listener, AssetBundleGroup group,
                                                     bool showPopup = true);
    /// Waits only for a download that is under way.
    static Engine::Promise<> FinishStartedDownload(Engine::Component& listener, AssetBundleGroup group);

    Engine::Ref<Engine::SceneObject> progressRoot, errorRoot;  ///< one of them shows
    Engine::Ref<Engine::ProgressBar> progressBar;
    Engine::Ref<Engine::Text> progressText;

    void OnFrame() override;
    void OnClickRetry();
    void OnClickCancel();
    void OnClickBack() override { OnClickCancel(); }

    ENGINE_DESCRIBE(DownloadAssets, (Popup), progressRoot, errorRoot, progressBar, progressText, OnClickRetry,
                    OnClickCancel)

private:
    static Engine::Promise<> Wait(AssetBundleGroup group);
    AddressableAssetManager::GroupDownloadProgress& record() const;
    void Reset();
    void ShowError(bool isError);
    void ShowPercentage(int percentage);

    AssetBundleGroup group{};
    Engine::Deferred<> deferred;
    int lastProgress = -1;  ///< the percentage that is shown
    bool isDisabled = false;
};
