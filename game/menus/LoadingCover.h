#pragma once

#include "engine/core/Promise.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"
#include "engine/data/Service.h"
#include "engine/data/Template.h"
#include "engine/draw/QualityChooser.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Pointer.h"

#include <functional>
#include <optional>
#include <utility>

/// What covers the whole screen while something loads. It comes and goes by the states "Open" and "Close" of
/// its Animator, which call OnFadeInComplete and OnFadeOutComplete at their ends.
template <class T>
class LoadingCover : public Engine::Component, public Engine::BackTarget {
public:
    using Action = std::function<void()>;

    // Each runs once.
    Action onFadeInComplete;   ///< it covers everything
    Action onFadeOutComplete;  ///< it is gone
    Action onClickCancel;

    static T& Open() { return Cover(0); }
    static T& OpenImmediate() { return Cover(1); }
    /// Acts one frame later, and not before it has covered everything; Open calls it off.
    void Close() {
        onClickCancel = {};
        isClosing = this->object().isActive();
    }

    /// Resolves when it covers everything.
    Engine::Promise<> fadeInCompletePromise() {
        if (!deferredFadeIn) deferredFadeIn.emplace();
        return deferredFadeIn->promise();
    }

    void OnCreate() override { this->object().SetActive(false); }
    void OnFrame() override {
        if (std::exchange(callFadeInComplete, false)) {
            if (const auto action = std::exchange(onFadeInComplete, {})) action();
            if (const auto deferred = std::exchange(deferredFadeIn, {})) deferred->Resolve();
        }
        if (isClosing && hasFadedIn) {
            isClosing = hasFadedIn = false;
            // Pictures that were slow while everything loaded must not count.
            Engine::Service<Engine::QualityChooser>().TryAgain();
            animator().Play("Close");
        }
        if (std::exchange(callFadeOutComplete, false)) {
            this->object().SetActive(false);
            if (const auto action = std::exchange(onFadeOutComplete, {})) action();
        }
    }
    void OnFadeInComplete() { hasFadedIn = callFadeInComplete = true; }
    void OnFadeOutComplete() { callFadeOutComplete = true; }
    virtual void OnClickCancel() {
        if (const Action cancel = onClickCancel) cancel();  // it may close this, and be gone then
    }
    void OnBack() override { OnClickCancel(); }

    ENGINE_DESCRIBE(LoadingCover, (Engine::Component), OnFadeInComplete, OnFadeOutComplete, OnClickCancel)

private:
    static T& Cover(double normalisedTime) {
        T& screen = Engine::Service<T>();
        screen.isClosing = screen.callFadeOutComplete = false;
        screen.object().SetActive(true);
        if (screen.hasFadedIn) {
            screen.callFadeInComplete = true;
        } else {
            screen.animator().Play("Open", normalisedTime);
            screen.animator().Update(0);
        }
        return screen;
    }
    Engine::Animator& animator() const { return *this->object().template Find<Engine::Animator>(); }

    std::optional<Engine::Deferred<>> deferredFadeIn;
    bool hasFadedIn = false;
    bool isClosing = false;
    // To do in the next frame, since animations report their end while they play.
    bool callFadeInComplete = false;
    bool callFadeOutComplete = false;
};
