/*
 * Checks that scenes may change while they are being walked through, and that removed children are
 * gone without waiting for a later frame.
 */
#include "engine/core/Application.h"
#include "engine/core/Scene.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(SceneTest, WhoeverIsCalledForEachObjectMayAddAndRemoveAny) {
    const Application application;
    std::vector<Ref<Component>> things;
    for (int i = 0; i < 5; ++i)
        things.emplace_back(
            SceneObject::Create("thing", things.empty() ? nullptr : &things[0]->object()).Add<Component>());
    Scene& other = Scene::Open("other");
    things[4]->object().MoveTo(other);
    // Of the five things, the second call removes one and closes the scene that holds another, so
    // three calls are left.
    int calls = 0;
    ForEachInScenes<Component>([&](const Component& component) {
        if (component.object().name != "thing") return;
        ++calls;
        if (calls == 2) {
            things[3]->object().RemoveNow();
            Scene::Close(other);
        }
        // Makes the objects and scenes grow in number during the walk. The new objects get no
        // Component, so they do not add to the calls.
        for (int i = 0; i < 20; ++i) {
            SceneObject::Create("new");
            Scene::Open("new");
        }
    });
    EXPECT_EQ(calls, 3);
}

// Who fills a list anew removes its rows first: for one picture both would be seen.
TEST(SceneTest, ChildrenAreGoneAsSoonAsTheyAreRemoved) {
    const Application application;
    SceneObject& list = SceneObject::Create("list");
    const Ref<SceneObject> row = SceneObject::Create("row", &list);
    list.RemoveChildren();
    // The Ref is still held here but turns false: it does not keep its object alive.
    EXPECT_FALSE(row);
    EXPECT_TRUE(list.children().empty());
}
