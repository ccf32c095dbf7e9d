#pragma once

#include "engine/core/SceneObject.h"

namespace Engine {

/// A tree of objects that comes and goes as a whole. Several are open at a time; the main scene stays for the
/// whole run.
class Scene {
public:
    explicit Scene(std::string_view name);
    ~Scene();

    /// Opens an empty scene beside the others.
    static Scene& Open(std::string_view name);
    /// Removes everything in the scene at once. The main scene cannot be closed.
    static void Close(Scene& scene);
    static Scene* Find(std::string_view name);
    /// The open ones, the main scene first.
    static const std::vector<std::unique_ptr<Scene>>& all();

    const std::string& name() const { return root->name; }
    const std::vector<std::unique_ptr<SceneObject>>& objects() const { return root->children(); }

private:
    friend class Application;
    friend class SceneObject;

    std::unique_ptr<SceneObject> root;
};

/// The first active component of a type in the open scenes; none when there is none.
template <class T>
T* FindInScenes();

/// Calls a function with every component of a type in the open scenes. The function may add and remove
/// anything: it is called with those that there were before, but for removed ones.
template <class T, class Function>
void ForEachInScenes(Function function, bool includeInactive = false);

template <class T>
T* FindInScenes() {
    for (const auto& scene : Scene::all())
        for (const auto& object : scene->objects())
            if (T* found = object->template FindInChildren<T>()) return found;
    return nullptr;
}

template <class T, class Function>
void ForEachInScenes(Function function, bool includeInactive) {
    std::vector<Ref<T>> all;
    for (const auto& scene : Scene::all())
        for (const auto& object : scene->objects())
            object->template ForEach<T>([&](T& found) { all.emplace_back(found); }, includeInactive);
    for (T* found : all)
        if (found) function(*found);
}

}  // namespace Engine
