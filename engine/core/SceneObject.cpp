/*
 * Builds and changes the tree of objects: each object owns its components and children, and a
 * scene's root ends the chain of parents. Whether an object is active follows from its own flag
 * and its parent's state, so creating, moving or switching one ends in UpdateActive. Removal runs
 * the hooks first, then ends all references in the subtree, and last hands the memory to the
 * loop's list of removed objects.
 */
#include "engine/core/SceneObject.h"

#include "engine/core/Application.h"
#include "engine/core/Scene.h"

#include <algorithm>

namespace Engine {

SceneObject::SceneObject(std::string_view objectName) : name(objectName), transform(*this) {}

SceneObject::~SceneObject() = default;

SceneObject& SceneObject::Create(std::string_view name, SceneObject* parent) {
    std::unique_ptr<SceneObject> object(new SceneObject(name));
    SceneObject& result = *object;
    if (parent) result.layer = parent->layer;
    (parent ? *parent : *Scene::all().front()->root).Attach(std::move(object));
    result.UpdateActive();
    return result;
}

void SceneObject::Adopt(std::unique_ptr<Component> component) {
    Component& added = *component;
    added.owner = this;
    ownComponents.push_back(std::move(component));
    // In an inactive object the component just waits: UpdateActive creates it when the object
    // becomes active.
    if (!active) return;
    added.Create();
    added.UpdateShown();
}

SceneObject* SceneObject::parent() const {
    // A scene's root is not shown as a parent, so objects directly below it return null.
    return parentObject && !parentObject->ownScene ? parentObject : nullptr;
}

Scene& SceneObject::scene() const {
    const SceneObject* top = this;
    while (top->parentObject) top = top->parentObject;
    return *top->ownScene;
}

// Does not update the active state; the caller does that once the child is in place.
void SceneObject::Attach(std::unique_ptr<SceneObject> child) {
    child->parentObject = this;
    child->transform.MarkChanged();
    ownChildren.push_back(std::move(child));
}

// The child must be a direct child of this object. Its parentObject stays as it was until Attach
// sets a new one.
std::unique_ptr<SceneObject> SceneObject::Release(SceneObject& child) {
    const auto found = std::find_if(ownChildren.begin(), ownChildren.end(),
                                    [&](const auto& candidate) { return candidate.get() == &child; });
    auto released = std::move(*found);
    ownChildren.erase(found);
    return released;
}

void SceneObject::SetParent(SceneObject* newParent, bool keepWorldPlace) {
    SceneObject& target = newParent ? *newParent : *scene().root;
    // The walk starts at the target itself, so an object can become neither its own parent nor a
    // child of its descendants, which would cut a ring off from the scene.
    for (const SceneObject* above = &target; above; above = above->parentObject)
        if (above == this) throw std::logic_error("An object cannot be moved below itself: " + name);

    // Read before the move, because Attach changes the parent that these values depend on.
    const Vector3 position = transform.position();
    const glm::quat rotation = transform.rotation();
    const Vector3 scale = transform.scale();
    target.Attach(parentObject->Release(*this));
    if (keepWorldPlace) {
        transform.SetPosition(position);
        transform.SetRotation(rotation);
        // Dividing by the new parent's scale gives the local one: a scale of 6 below a target with
        // scale 2 becomes 3.
        transform.SetLocalScale(scale / target.transform.scale());
    }
    UpdateActive();
}

void SceneObject::MoveTo(Scene& target) {
    target.root->Attach(parentObject->Release(*this));
    UpdateActive();
}

SceneObject* SceneObject::FindChild(std::string_view childName) const {
    for (const auto& child : ownChildren)
        if (child->name == childName) return child.get();
    return nullptr;
}

SceneObject* SceneObject::FindDescendant(std::string_view descendantName) const {
    for (const auto& child : ownChildren) {
        if (child->name == descendantName) return child.get();
        if (SceneObject* found = child->FindDescendant(descendantName)) return found;
    }
    return nullptr;
}

void SceneObject::SetSiblingIndex(size_t index) {
    auto& siblings = parentObject->ownChildren;
    auto self = parentObject->Release(*this);
    // The object has already left the list, so the size is one smaller: with four siblings, index
    // 9 is cut to 3, which puts it last.
    siblings.insert(siblings.begin() + static_cast<ptrdiff_t>(std::min(index, siblings.size())),
                    std::move(self));
}

void SceneObject::SetActive(bool isActive) {
    // Kept even while the parent is inactive, so it takes effect when the parent becomes active.
    activeItself = isActive;
    UpdateActive();
}

void SceneObject::SetLayer(int newLayer) {
    layer = newLayer;
    for (const auto& child : ownChildren) child->SetLayer(newLayer);
}

// Hooks see the final state of the whole tree: first all flags change, then everything is created, then
// shown.
void SceneObject::UpdateActive() {
    // References rather than pointers, because a hook may remove components that are still to come
    // in the list.
    std::vector<Ref<Component>> changed;
    UpdateActive(changed);
    for (const auto& component : changed)
        if (component && component->owner->active) component->Create();
    for (const auto& component : changed)
        if (component) component->UpdateShown();
}

void SceneObject::UpdateActive(std::vector<Ref<Component>>& changed) {
    const bool isNowActive = activeItself && (ownScene || (parentObject && parentObject->active));
    // The children depend on this object only through its active flag, so when that stays the same
    // nothing below can change.
    if (isNowActive == active) return;
    active = isNowActive;
    for (const auto& component : ownComponents) changed.emplace_back(component.get());
    for (const auto& child : ownChildren) child->UpdateActive(changed);
}

void SceneObject::Remove() {
    // Only queues the object; the removal itself is done by RemoveNow.
    Application::Current().loop.objectsToRemove.emplace_back(this);
}

void SceneObject::RemoveNow() {
    // A removal hook may call this again for the same object; the flag stops that second run.
    if (isBeingRemoved || isRemoved()) return;
    isBeingRemoved = true;
    std::vector<Ref<Component>> all;
    ForEach<Component>([&](Component& component) { all.emplace_back(component); }, true);
    for (const auto& component : all)
        if (component) component->RunRemovalHooks();
    // Comes after the hooks, so that references into the subtree still work while they run.
    EndAllReferences();
    if (parentObject) Application::Current().loop.removed.push_back(parentObject->Release(*this));
}

void SceneObject::RemoveChildren() {
    std::vector<Ref<SceneObject>> all;  // a removal hook may remove more of them
    for (const auto& child : ownChildren) all.emplace_back(*child);
    for (const auto& child : all)
        if (child) child->RemoveNow();
}

void SceneObject::EndAllReferences() {
    EndReferences();
    for (const auto& component : ownComponents) component->EndReferences();
    for (const auto& child : ownChildren) child->EndAllReferences();
}

}  // namespace Engine
