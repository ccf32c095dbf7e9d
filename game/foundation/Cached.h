#pragma once

#include "engine/core/Application.h"
#include "game/foundation/FileUtil.h"
#include "game/foundation/TimeUtil.h"

#include <functional>

/// A value of the server that is kept in a file of its own, so that a screen can show it at once and ask
/// again only when it is old. The type says where its file lies and how to ask for it:
///
///     Utils::Path cachedPath() const;
///     static constexpr float cachedDefaultDuration = 600;  // seconds for which it is fresh
///     bool IsCacheValid(const T& loaded) const;            // whether a file's value may stand for this one
///     Engine::Promise<> OnCacheRefresh(Engine::Component& listener);  // brings this very object up to date
template <class T>
struct Cached {
    T data{};
    Engine::DateTime timeStoredAt;
    float cacheDuration = 0;  ///< seconds

    ENGINE_DESCRIBE(Cached, (), data, timeStoredAt, cacheDuration)

    /// The value that `data` means: from its file while that is fresh, else from the server; when the server
    /// does not answer, an old value will do. `data` stays as it is.
    Engine::Promise<T> Get(Engine::Component& listener) const;

    /// Writes the file anew, as of now.
    Engine::Promise<> Store(float duration = T::cachedDefaultDuration) {
        if constexpr (requires { data.Collect(1); }) data.Collect(1);
        timeStoredAt = Engine::Application::Current().clock.utcNow();
        cacheDuration = duration;
        return Utils::FileUtil::SaveJsonFile(data.cachedPath(), *this);
    }
};

/// Deletes the oldest of the files in a folder whose names end in a text, so that a number of them remains.
/// `collect` deletes one, with what belongs to it. For a type that is cached in a folder of many:
///     void Collect(int extra) const;  // makes room before a value is stored
void LimitFiles(const Utils::Path& folder, std::string_view ending, size_t limit,
                const std::function<void(const Utils::Path& file)>& collect);

template <class T>
Engine::Promise<T> Cached<T>::Get(Engine::Component& listener) const {
    Cached cached = *this;  // this one may be gone when the function goes on
    bool hasFile = false;
    try {
        Cached loaded = co_await Utils::FileUtil::LoadJsonFile<Cached>(listener, cached.data.cachedPath());
        if (cached.data.IsCacheValid(loaded.data)) {
            hasFile = true;
            cached = std::move(loaded);
            if (!Utils::TimeUtil::IsOlderThanSeconds(cached.timeStoredAt, cached.cacheDuration))
                co_return cached.data;
        }
    } catch (const Engine::Rejection&) {
        // No file, or none that can be read: the server has the value.
    }
    try {
        co_await cached.data.OnCacheRefresh(listener);
        cached.Store();
    } catch (const Engine::Rejection& rejection) {
        Engine::Log::Warning(rejection.failure.message);
        if (!hasFile) throw;
    }
    co_return cached.data;
}
