/*
 * Follows one event through two runs. The first gives 1 and 2; then the listener is removed, so
 * the second gives 5 and, from the handler added during the first run, 0. After Clear nothing is
 * heard.
 */
#include "engine/core/Event.h"

#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Event, RunsHandlersInOrderWithoutThoseOfRemovedComponents) {
    struct Listener : Component {};
    Application application;
    Listener& listener = SceneObject::Create("listener").Add<Listener>();
    std::vector<int> heard;
    Event<int> event;
    event.Add([&](int value) {
        heard.push_back(value);
        event.Add([&](int) { heard.push_back(0); });  // from the next time on
    });
    event.Add(listener, [&](int value) { heard.push_back(value + 1); });
    event(1);
    listener.RemoveNow();
    event.RunOnce(5);
    EXPECT_EQ(heard, (std::vector<int>{1, 2, 5, 0}));
    event.Clear();
    event(7);
    EXPECT_EQ(heard.size(), 4u);
}
