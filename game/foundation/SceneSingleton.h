#pragma once

#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/data/Describe.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/data/TypeName.h"

#include <string>
#include <string_view>

namespace Utils {

/// A scene component of which there is one: a service such as the level catalogue or the sound. Whoever needs
/// it asks for `instance`, which finds it in the open scenes or makes it:
///
///     class LevelManager : public Utils::SceneSingleton<LevelManager> {
///         static constexpr std::string_view templatePath = "LevelManager";  // only when a template makes it
///         ENGINE_DESCRIBE(LevelManager, (SceneSingleton))                   // and then this, too
///
/// A class that overrides OnCreate or OnRemove calls those of this base.
template <class T>
class SceneSingleton : public Engine::Component {
public:
    static T& instance();
    /// Whether there is one. While the program ends ask this, or new objects appear.
    static bool hasInstance() { return stored; }
    /// The one there is, or none. Never makes one.
    static T* weakInstance() { return stored; }
    static void EnsureExistance() { instance(); }

    void OnCreate() override {
        if (!stored) Store(static_cast<T&>(*this));
    }
    void OnRemove() override { stored = nullptr; }

    ENGINE_DESCRIBE(SceneSingleton, (Engine::Component))

protected:
    /// Runs once the component has become the instance.
    virtual void Init() {}

private:
    static void Store(T& component) {
        stored = component;
        static_cast<SceneSingleton&>(component).Init();
    }
    static T* Make();

    static inline Engine::Ref<T> stored;
};

template <class T>
T& SceneSingleton<T>::instance() {
    if (!stored) {
        T* found = Engine::FindInScenes<T>();
        if (!found) found = Make();
        // A new component has normally stored itself when it was created.
        if (!stored && found) Store(*found);
    }
    return *stored;
}

template <class T>
T* SceneSingleton<T>::Make() {
    const std::string name = Engine::TypeName(typeid(T));
    if constexpr (requires { T::templatePath; }) {
        try {
            const auto prefab = Engine::Resources::Load<Engine::Template>(T::templatePath);
            if (!prefab) throw std::runtime_error("There is no template " + std::string(T::templatePath));
            Engine::SceneObject& object = prefab->Instantiate();
            object.name = name;
            return object.FindInChildren<T>(true);
        } catch (const std::exception& error) {
            Engine::Log::Error("Could not instantiate template even though template attribute was set: " +
                               std::string(error.what()));
            return nullptr;
        }
    } else {
        Engine::Log::Info("Creating " + name + ".");
        return &Engine::SceneObject::Create(name).Add<T>();
    }
}

}  // namespace Utils
