#include "engine/core/Background.h"

#include "engine/core/SceneObject.h"

#include <algorithm>
#include <thread>

#include <boost/asio/post.hpp>
#include <boost/asio/thread_pool.hpp>

namespace Engine {
namespace {

/// Making a thread for each small file would take longer than reading it.
struct Workers : Component {
    boost::asio::thread_pool pool{std::max(std::thread::hardware_concurrency() / 2, 2u)};

    ~Workers() override { pool.stop(); }
};

}  // namespace

void Detail::DoInBackground(std::function<void()> work) {
    SceneObject& helper = Application::Current().helper().object();
    boost::asio::post(helper.FindOrAdd<Workers>().pool, std::move(work));
}

}  // namespace Engine
