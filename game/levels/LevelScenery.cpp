#include "game/levels/LevelScenery.h"

#include "engine/core/Application.h"
#include "engine/data/Type.h"
#include "engine/draw/Camera.h"
#include "game/levels/Level.h"
#include "game/levels/SceneryBuilder.h"

#include <algorithm>
#include <stdexcept>

using namespace Engine;

ENGINE_TYPE(LevelScenery)

namespace {

constexpr double workPerFrame = 0.008;  // seconds
constexpr float margin = 50;            // metres: what a camera will see soon is built before it comes there

}  // namespace

bool LevelScenery::Look::IsFor(std::string_view variation) const {
    return std::ranges::any_of(variations, [variation](std::string_view name) {
        return name.ends_with('*') ? variation.starts_with(name.substr(0, name.size() - 1))
                                   : variation == name;
    });
}

LevelScenery::LevelScenery() = default;
LevelScenery::~LevelScenery() = default;

Promise<> LevelScenery::Build() {
    Clear();
    const Ref<SceneObject> own = root = SceneObject::Create("Scenery", &object());
    // It ends with its component, which it gets as an argument: captures are gone then.
    const auto nextFrame = [](LevelScenery& scenery, Ref<SceneObject> started) -> Promise<> {
        co_await NextFrame();
        if (!started || started != scenery.root)
            throw std::runtime_error("The scenery was built anew before it was complete");
    };
    // The ground takes enough of this frame, and its shape for rigid bodies of the next one.
    co_await nextFrame(*this, own);
    co_await nextFrame(*this, own);
    const Clock& clock = Application::Current().clock;
    double frameEnd = clock.realTime() + workPerFrame;
    auto made = std::make_unique<SceneryBuilder>(*this, *object().Find<Level>(), *own);
    do {
        if (clock.realTime() < frameEnd) continue;
        co_await nextFrame(*this, own);
        frameEnd = clock.realTime() + workPerFrame;
    } while (made->BuildNext(made->start(), margin));
    builder = std::move(made);
}

void LevelScenery::Clear() {
    if (root) root->Remove();
    root = nullptr;
    builder.reset();
}

void LevelScenery::OnLateFrame() {
    const Camera* camera = Camera::Main();
    if (!builder || !camera) return;
    const auto sight = SceneryBuilder::Sight::Of(*camera);
    while (builder->BuildNext(sight, 0)) {
    }
    builder->BuildNext(sight, margin);
    builder->RemoveBeyond(sight, 2 * margin);
}
