#pragma once

#include "engine/core/Component.h"
#include "engine/core/Transform.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

class Scene;

/// A thing in a scene: a place, a name, components and child objects, all of which it owns. Everybody else
/// holds a Ref.
class SceneObject : public Removable {
public:
    /// Makes an empty, active object as the last child of a parent; without one at the top of the main scene.
    static SceneObject& Create(std::string_view name, SceneObject* parent = nullptr);
    ~SceneObject() override;

    std::string name;
    /// Which cameras see it and which bodies meet it; the names stand in Layers.
    int layer = 0;
    Transform transform;

    // --- Components

    /// Adds a component. When the object is active, its OnCreate and OnShow have run on return.
    template <class T>
    T& Add() {
        auto component = MakeComponent<T>();
        T& result = *component;
        Adopt(std::move(component));
        return result;
    }
    /// The same for a component that somebody else made, with fields already set.
    void Adopt(std::unique_ptr<Component> component);

    /// Makes a component for Adopt.
    template <class T>
    static std::unique_ptr<T> MakeComponent();

    /// The first component of a type on this object, on it or its ancestors, on it or its descendants
    /// (parents before children); none when there is none.
    template <class T>
    T* Find() const;
    template <class T>
    T* FindInParents() const;
    template <class T>
    T* FindInChildren(bool includeInactive = false) const;
    template <class T>
    T& FindOrAdd() {
        T* found = Find<T>();
        return found ? *found : Add<T>();
    }
    /// Calls a function with every component of a type on this object and its descendants.
    template <class T, class Function>
    void ForEach(Function function, bool includeInactive = false) const;

    const std::vector<std::unique_ptr<Component>>& components() const { return ownComponents; }

    // --- The tree

    SceneObject* parent() const;
    /// Moves the object below another one as its last child; with none to the top of its scene. It keeps its
    /// place in the world or its local one.
    void SetParent(SceneObject* parent, bool keepWorldPlace = false);
    const std::vector<std::unique_ptr<SceneObject>>& children() const { return ownChildren; }
    SceneObject* FindChild(std::string_view name) const;
    /// The first descendant of that name, parents before children.
    SceneObject* FindDescendant(std::string_view name) const;
    /// Later siblings are drawn over earlier ones; an index past the end means last.
    void SetSiblingIndex(size_t index);
    Scene& scene() const;
    /// Moves the object to the top of another scene.
    void MoveTo(Scene& scene);

    // --- State

    /// The object's own switch, and whether it and all its ancestors are switched on.
    bool isActiveItself() const { return activeItself; }
    bool isActive() const { return active; }
    void SetActive(bool isActive);
    void SetLayer(int layer);  ///< for the object and all below it

    /// Removes the object with all below it at the end of the frame. Until then everything still works.
    void Remove();
    /// Removes it now; its memory stays valid until the end of the frame.
    void RemoveNow();
    void RemoveChildren();

private:
    friend class Component;
    friend class FrameLoop;
    friend class Scene;
    friend class Transform;

    explicit SceneObject(std::string_view name);
    std::unique_ptr<SceneObject> Release(SceneObject& child);
    void Attach(std::unique_ptr<SceneObject> child);
    void UpdateActive();
    void UpdateActive(std::vector<Ref<Component>>& changed);
    void EndAllReferences();

    SceneObject* parentObject = nullptr;  ///< the scene's root for objects at the top
    Scene* ownScene = nullptr;            ///< set on a scene's root alone
    bool activeItself = true;
    bool active = false;
    bool isBeingRemoved = false;
    std::vector<std::unique_ptr<Component>> ownComponents;
    std::vector<std::unique_ptr<SceneObject>> ownChildren;
};

}  // namespace Engine

#include "engine/core/SceneObject.inl"
