#pragma once

#include "engine/core/Application.h"
#include "engine/core/Promise.h"

#include <chrono>
#include <functional>
#include <future>
#include <memory>
#include <type_traits>
#include <utility>

namespace Engine {

namespace Detail {
void DoInBackground(std::function<void()> work);
}

/// Runs a function on another thread, and gives what it returns when it is done. It must touch nothing but
/// what it holds. A fast run needs no other thread, so that it is always the same.
template <class Function>
Promise<std::invoke_result_t<Function>> InBackground(Component& /*listener*/, Function work) {
    if (Application::Current().options.isFast) co_return work();
    const auto task = std::make_shared<std::packaged_task<std::invoke_result_t<Function>()>>(std::move(work));
    auto running = task->get_future();
    Detail::DoInBackground([task] { (*task)(); });
    co_await Until([&] { return running.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
    co_return running.get();
}

}  // namespace Engine
