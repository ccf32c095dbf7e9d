/*
 * Shares out frames among those who want pictures, sets up what is filmed, and remembers the
 * results by name. A caller looks with Find, waits for Turn, opens a set, dresses it and hands it
 * to Film. The store holds weak pointers, so a picture lives as long as others hold it.
 */
#include "game/showroom/IconStudio.h"

#include "engine/core/Application.h"
#include "engine/core/PerRun.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/draw/SkinnedMeshRenderer.h"
#include "game/graphics/StudioCamera.h"

#include <map>

using namespace Engine;

namespace {

constexpr float margin = 1.06f;  // around the figure

PerRun<std::map<std::string, std::weak_ptr<Texture>>> icons;
PerRun<uint64_t> lastTurn;  // on Clock::frame

}  // namespace

Promise<> IconStudio::Turn() {
    // Whoever passes writes down the frame, so the next one waits until the frame number has
    // changed.
    co_await Until([] { return *lastTurn != Application::Current().clock.frame; });
    *lastTurn = Application::Current().clock.frame;
}

SceneObject& IconStudio::Open(const std::string& templateName) {
    SceneObject& set = Resources::Load<Template>("Menu/Components/" + templateName)->Instantiate();
    set.SetLayer(Layers::Studio);
    return set;
}

IconStudio::Icon IconStudio::Find(const std::string& name) {
    // An unknown name gets an empty entry, whose lock gives null just as that of a freed picture
    // does.
    return (*icons)[name].lock();
}

IconStudio::Icon IconStudio::Film(SceneObject& set, const std::string& name, int size) {
    // The figure stands as it was modelled, so its mesh tells where everything is.
    const auto& figure = *set.FindInChildren<SkinnedMeshRenderer>();
    Transform& place = figure.object().parent()->transform;
    Bounds box;
    if (figure.mesh)
        for (const Vector3& position : figure.mesh->data().positions)
            box.Enclose(set.transform.ToLocal(place.ToWorld(position)));
    const Vector3 half = box.isEmpty() ? Vector3(1) : box.size() / 2.0f;
    // Centres the figure and puts its near side 1 before the set: with a half depth of 0.4 its
    // middle comes to 1.4. Without a mesh it stays where it is, and a half size of 1 is used.
    if (!box.isEmpty())
        place.SetLocalPosition(place.localPosition() - box.centre() + Vector3(0, 0, half.z + 1));
    // The larger half decides, as the picture is square: 0.3 by 0.5 gives 0.5 * 1.06 = 0.53.
    return Film(set, name, size, std::max(half.x, half.y) * margin);
}

IconStudio::Icon IconStudio::Film(SceneObject& set, const std::string& name, int size, float halfHeight) {
    const auto icon = std::make_shared<Texture>(Image(size, size));
    StudioCamera::Film(set, icon, halfHeight);
    (*icons)[name] = icon;
    return icon;
}
