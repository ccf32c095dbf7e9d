#include "engine/core/Background.h"

#include "engine/core/Service.h"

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
    boost::asio::post(Service<Workers>().pool, std::move(work));
}

}  // namespace Engine
