/*
 * Opens, finds and closes scenes in the list that the Application holds, with the main scene as
 * its first entry. Each scene owns a root object, and ending the scene removes the whole tree
 * below it.
 */
#include "engine/core/Scene.h"

#include "engine/core/Application.h"

#include <algorithm>

namespace Engine {

Scene::Scene(std::string_view name) : root(new SceneObject(name)) {
    root->ownScene = this;
    root->active = true;
}

Scene::~Scene() {
    root->RemoveNow();
    // The root has no parent, so RemoveNow does not queue it; this hands its memory on instead.
    Application::Current().loop.removed.push_back(std::move(root));
}

Scene& Scene::Open(std::string_view name) {
    return *Application::Current().openScenes.emplace_back(std::make_unique<Scene>(name));
}

void Scene::Close(Scene& scene) {
    auto& all = Application::Current().openScenes;
    // The search skips the first entry, so the main scene is not found and the call throws.
    const auto found = std::find_if(all.begin() + 1, all.end(),
                                    [&](const auto& candidate) { return candidate.get() == &scene; });
    if (found == all.end()) throw std::logic_error("The main scene cannot be closed");
    const auto closed = std::move(*found);
    all.erase(found);  // before the removal hooks run: they may open and close scenes
}

const std::vector<std::unique_ptr<Scene>>& Scene::all() {
    return Application::Current().openScenes;
}

Scene* Scene::Find(std::string_view name) {
    for (const auto& scene : all())
        if (scene->name() == name) return scene.get();
    return nullptr;
}

}  // namespace Engine
