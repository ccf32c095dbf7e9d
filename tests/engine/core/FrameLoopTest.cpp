/*
 * Pins down the order in which the application runs components, routines and promises. Components,
 * routines and continuations write short notes into one list, and a test takes the list after each
 * action and compares it whole, so a missing, doubled or misplaced call shows. Time moves only
 * when a test runs a frame, which makes the waits exact. The later tests join the parts: routines
 * and promise functions stop with the component they belong to.
 */
#include "engine/core/Application.h"
#include "engine/core/Promise.h"
#include "engine/core/Routine.h"
#include "engine/core/Scene.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

// Shared by all tests of this file; the fixture empties it before each one.
std::vector<std::string> events;

void Note(std::string text) {
    events.push_back(std::move(text));
}

// Leaves the list empty, so the next check sees only what happened since this one.
std::vector<std::string> TakeEvents() {
    return std::exchange(events, {});
}

using Events = std::vector<std::string>;

// Notes every hook with the name of its object.
struct Witness : Component {
    void Hook(const char* hook) { Note(object().name + " " + hook); }
    void OnCreate() override { Hook("create"); }
    void OnShow() override { Hook("show"); }
    void OnHide() override { Hook("hide"); }
    void OnFirstFrame() override { Hook("first"); }
    void OnFixedStep() override { Hook("step"); }
    void OnFrame() override { Hook("frame"); }
    void OnLateFrame() override { Hook("late"); }
    void OnRemove() override { Hook("remove"); }
};

// Notes only what it does itself.
struct Actor : Component {};

class FrameLoopTest : public testing::Test {
protected:
    FrameLoopTest() { events.clear(); }
    // The callback is set for the whole program and would otherwise go on noting in later tests.
    // This runs before the application is destroyed.
    ~FrameLoopTest() override { Log::SetCallback({}); }

    Actor& MakeActor(const char* name = "actor") { return SceneObject::Create(name).Add<Actor>(); }

    Application application;
};

}  // namespace

TEST_F(FrameLoopTest, RunsTheHooksOfAFrameInOrder) {
    SceneObject::Create("a").Add<Witness>();
    SceneObject::Create("b").Add<Witness>();
    EXPECT_EQ(TakeEvents(), (Events{"a create", "a show", "b create", "b show"}));

    application.RunFrame();
    EXPECT_EQ(TakeEvents(),
              (Events{"a first", "b first", "a step", "b step", "a frame", "b frame", "a late", "b late"}));

    // With the clock halted there are no fixed steps, but frames go on. The first-frame hook
    // doesn't come again.
    application.clock.timeScale = 0;
    application.RunFrame();
    EXPECT_EQ(TakeEvents(), (Events{"a frame", "b frame", "a late", "b late"}));
}

TEST(StepShareTest, TellsWhereAFrameLiesBetweenTwoSteps) {
    Application application({.isFast = false});
    // Each frame brings a quarter of a step. The fourth completes one, so the share falls back to
    // 0 and begins again.
    for (const double share : {0.25, 0.5, 0.75, 0.0, 0.25}) {
        application.loop.RunFrame(Clock::fixedStep / 4);
        EXPECT_NEAR(application.clock.stepShare, share, 1e-9);
    }
}

TEST(SteadyTimeTest, SkipsStuttersButKeepsUpWithASlowMachine) {
    Application application;
    const auto run = [&](double seconds) {
        application.loop.RunFrame(seconds);
        return application.clock.steadyFrameTime;
    };
    run(0.02);
    // Two sudden long frames, 1.5 seconds together, may hardly show in the steady time.
    EXPECT_LT(run(1) + run(0.5), 0.2);
    // If frames stay long it isn't a stutter any more, and the steady time must reach the real
    // one.
    for (int i = 0; i < 3; ++i) run(0.2);
    EXPECT_EQ(run(0.2), 0.2);
}

TEST(StepShareTest, NothingIsMadeUpForWhenAStepHasHaltedTheClock) {
    struct Halt : Component {
        int steps = 0;
        void OnFixedStep() override {
            ++steps;
            Application::Current().clock.timeScale = 0;
        }
    };
    Application application({.isFast = false});
    const Halt& halt = SceneObject::Create("halt").Add<Halt>();
    // There is time for four steps, but the first one sets the time scale to 0 and the others are
    // dropped. The time left over must not push the share to 1 or beyond.
    application.loop.RunFrame(4 * Clock::fixedStep);
    EXPECT_EQ(halt.steps, 1);
    EXPECT_LT(application.clock.stepShare, 1);
}

TEST_F(FrameLoopTest, CreatesComponentsWhenTheirObjectIsFirstActive) {
    SceneObject& parent = SceneObject::Create("parent");
    parent.SetActive(false);
    SceneObject& child = SceneObject::Create("child", &parent);
    // The child gets its component first, yet the parent's is created first below: the order
    // follows the tree. All are created before any is shown.
    child.Add<Witness>();
    parent.Add<Witness>();
    application.RunFrame();
    EXPECT_EQ(TakeEvents(), Events{});

    parent.SetActive(true);
    EXPECT_EQ(TakeEvents(), (Events{"parent create", "child create", "parent show", "child show"}));
    child.SetActive(false);
    child.SetActive(true);
    EXPECT_EQ(TakeEvents(), (Events{"child hide", "child show"}));
    // Hidden before its first frame, so the child gets none of the frame's hooks.
    child.Find<Witness>()->SetEnabled(false);
    application.RunFrame();
    EXPECT_EQ(TakeEvents(),
              (Events{"child hide", "parent first", "parent step", "parent frame", "parent late"}));
}

TEST_F(FrameLoopTest, RemovalTakesEffectAtTheEndOfTheFrameOrAtOnce) {
    Ref<SceneObject> later = SceneObject::Create("later");
    Ref<Witness> component = later->Add<Witness>();
    // Inactive before it gets its component, so that one is never created or shown. It is still
    // told of its removal, but not hidden.
    SceneObject::Create("child", later).SetActive(false);
    Ref<Witness> neverActive = later->FindChild("child")->Add<Witness>();
    TakeEvents();

    // Only marks the object: references stay valid and the hooks of the coming frame still run,
    // then hide and remove follow.
    later->Remove();
    EXPECT_TRUE(later && component && neverActive);
    application.RunFrame();
    EXPECT_FALSE(later || component || neverActive);
    EXPECT_EQ(TakeEvents(), (Events{"later first", "later step", "later frame", "later late", "later hide",
                                    "later remove", "child remove"}));

    Ref<SceneObject> now = SceneObject::Create("now");
    // A plain pointer, because the Ref is empty after the removal and throws when used.
    SceneObject* memory = now;
    now->RemoveNow();
    EXPECT_FALSE(now);
    EXPECT_EQ(memory->name, "now");  // still readable by whoever is in the middle of using it
    EXPECT_THROW(now->SetActive(false), EmptyReference);
}

TEST_F(FrameLoopTest, AComponentMayRemoveItselfAndMakeOthersInAnyHook) {
    struct Restless : Component {
        void OnFrame() override {
            // The new object is created and shown at once but takes no part in the frame that is
            // under way; its hooks begin with the next one.
            SceneObject::Create("next").Add<Witness>();
            object().RemoveNow();
            Note("still here: " + object().name);
        }
    };
    SceneObject::Create("restless").Add<Restless>();
    application.RunFrame();
    EXPECT_EQ(TakeEvents(), (Events{"next create", "next show", "still here: restless"}));
    application.RunFrame();
    EXPECT_EQ(TakeEvents(), (Events{"next first", "next step", "next frame", "next late"}));
}

TEST_F(FrameLoopTest, AnExceptionInAHookIsLoggedAndTheFrameGoesOn) {
    struct Broken : Component {
        void OnFrame() override { throw std::runtime_error("broken"); }
    };
    // The log's message lands among the notes, at the place where the failed hook ran.
    Log::SetCallback([](const Log::Entry& entry) { Note(entry.message); });
    SceneObject::Create("a").Add<Broken>();
    SceneObject::Create("b").Add<Witness>();
    TakeEvents();
    application.RunFrame();
    EXPECT_EQ(TakeEvents(), (Events{"b first", "b step", "broken", "b frame", "b late"}));
}

TEST_F(FrameLoopTest, ClosingASceneRemovesWhatIsInItAndKeepsSurvivors) {
    Scene& scene = Scene::Open("Menu");
    Ref<SceneObject> gone = SceneObject::Create("gone");
    gone->SetParent(nullptr);
    Ref<SceneObject> kept = SceneObject::Create("kept");
    for (SceneObject* object : {gone.get(), kept.get()}) object->MoveTo(scene);
    EXPECT_EQ(scene.objects().size(), 2u);
    // The first scene stays open, so moving there saves the object from the closing of its old
    // scene.
    kept->MoveTo(*Scene::all().front());
    Scene::Close(scene);
    EXPECT_TRUE(!gone && kept && kept->isActive());
    EXPECT_EQ(Scene::Find("Menu"), nullptr);
}

TEST_F(FrameLoopTest, RoutinesRunAtOnceAndGoOnAfterTheirWaits) {
    Actor& actor = MakeActor();
    const auto inner = []() -> Routine {
        Note("inner");
        co_await NextFrame();
        Note("inner done");
    };
    // Takes the inner routine as a parameter because parameters are kept with the routine across
    // its waits, while captures of a lambda are not.
    const auto outer = [](auto nested) -> Routine {
        Note("begin");
        co_await nested();
        co_await Seconds(0.1);
        Note("waited");
        co_await EndOfFrame();
        Note("end of frame");
        co_await Until([] { return Application::Current().clock.time > 0.5; });
        Note("after half a second");
    };
    const RunningRoutine routine = actor.StartRoutine(outer(inner));
    EXPECT_EQ(TakeEvents(), (Events{"begin", "inner"}));
    application.RunFrame();
    EXPECT_EQ(TakeEvents(), (Events{"inner done"}));
    // Frames last 1/60 second. The wait of 0.1 began in the first frame, so it ends in the
    // seventh; this runs up to the sixth. The wait for the end of the frame is then over within
    // that same seventh frame.
    application.RunFor(0.1 - 1.0 / 60);
    EXPECT_EQ(TakeEvents(), Events{});
    application.RunFrame();
    EXPECT_EQ(TakeEvents(), (Events{"waited", "end of frame"}));
    // The clock comes to about 0.42 here, and to about 0.62 after the next run, past the half
    // second.
    application.RunFor(0.3);
    EXPECT_TRUE(routine.isRunning());
    application.RunFor(0.2);
    EXPECT_EQ(TakeEvents(), Events{"after half a second"});
    EXPECT_FALSE(routine.isRunning());
}

TEST_F(FrameLoopTest, RoutinesEndWithTheirComponentAndFreeWhatTheyHold) {
    struct Held {
        ~Held() { Note("freed"); }
    };
    // The routine owns the held object, so "freed" tells when its memory goes.
    const auto endless = [](std::unique_ptr<Held> /*held*/, Component* removeMe) -> Routine {
        for (;;) {
            co_await NextFrame();
            if (removeMe) removeMe->object().RemoveNow();
            Note("again");
        }
    };
    MakeActor().StartRoutine(endless(std::make_unique<Held>(), nullptr));
    application.RunFrame();
    // Making the object inactive is enough to end its routines; they don't wait for removal.
    FindInScenes<Actor>()->object().SetActive(false);
    EXPECT_EQ(TakeEvents(), (Events{"again", "freed"}));

    Actor& second = MakeActor();
    // The routine can't be freed while it runs: it gets as far as its next wait, which notes
    // "again", and only then ends. The second frame must add nothing.
    second.StartRoutine(endless(std::make_unique<Held>(), &second));  // removes itself while it runs
    application.RunFrame();
    application.RunFrame();
    EXPECT_EQ(TakeEvents(), (Events{"again", "freed"}));
}

// --- Promises

TEST_F(FrameLoopTest, ContinuationsRunInOrderWhenAPromiseSettlesAndAtOnceAfterwards) {
    const Deferred<int> deferred;
    const Promise<int> promise = deferred.promise();
    // Would say "pending" if continuations ran before the promise had its new state.
    promise.Done(
        [&](int value) { Note("first " + std::to_string(value) + (promise.isPending() ? " pending" : "")); });
    promise.Fail([](const Failure&) { Note("never"); });
    promise.Finally([] { Note("second"); });
    // A returned value is passed on, and a returned promise is waited for, so the last step gets
    // the text "8" and not a promise.
    promise.Then([](int value) { return value * 2; })
        .Then([](int value) { return Promise<std::string>::Resolved(std::to_string(value)); })
        .Done([](const std::string& text) { Note("chained " + text); });
    deferred.Resolve(4);
    // The first result counts; a later value or failure is ignored.
    deferred.Resolve(5);
    deferred.Reject("late");
    promise.Done([] { Note("late"); });
    EXPECT_EQ(TakeEvents(), (Events{"first 4", "second", "chained 8", "late"}));
}

TEST_F(FrameLoopTest, FailuresTravelDownTheChain) {
    struct Reason {
        int code;
        std::string errorMessage;
    };
    const Deferred<> deferred;
    // The failure passes over the Then, which is not run, and reaches the Fail behind it. It keeps
    // the reason as its own type and takes its message from it.
    deferred.promise().Then([] { Note("skipped"); }).Fail([](const Failure& failure) {
        Note(failure.message + " " + std::to_string(failure.As<Reason>()->code));
    });
    deferred.Reject(Reason{12, "No answer"});
    // An exception in a continuation becomes a failure of the next promise and doesn't reach the
    // caller.
    Promise<>::Resolved().Then([] { throw std::runtime_error("thrown"); }).Fail([](const Failure& failure) {
        Note(failure.message);
    });
    EXPECT_EQ(TakeEvents(), (Events{"No answer 12", "thrown"}));
}

TEST_F(FrameLoopTest, AContinuationIsDroppedWithItsOwner) {
    const Deferred<> deferred;
    Actor& actor = MakeActor();
    deferred.promise().Done(actor, [] { Note("dropped"); });
    deferred.promise().Done([] { Note("kept"); });
    // The handler without an owner still runs, so only those given the actor go with it.
    actor.object().RemoveNow();
    deferred.Resolve();
    EXPECT_EQ(TakeEvents(), Events{"kept"});
}

TEST_F(FrameLoopTest, AllWaitsForEveryPromiseOrTheFirstFailure) {
    // With nothing to wait for it is resolved at once; otherwise an empty list would wait forever.
    EXPECT_TRUE(All(std::vector<Promise<>>{}).isResolved());
    const Deferred<> a, b, c;
    const Promise<> all = All(std::vector{a.promise(), b.promise(), c.promise()});
    const Promise<> settled = AllSettled(std::vector{a.promise(), b.promise(), c.promise()});
    a.Resolve();
    b.Reject("b");
    // All gives up at the first failure, although c is open. AllSettled waits for c and then
    // resolves in spite of the failure.
    EXPECT_TRUE(all.isRejected() && settled.isPending());
    c.Resolve();
    EXPECT_TRUE(settled.isResolved());
}

namespace {

struct Loader : Component {
    // Waits first for a promise and then for a frame, so that the test can stop it at either
    // place. If the source fails, the function ends at the first wait and its own promise fails
    // with the same reason.
    Promise<int> Load(Promise<int> source, bool fails) {
        Note("begin");
        const int value = co_await source;
        Note("got " + std::to_string(value));
        co_await NextFrame();
        if (fails) throw std::runtime_error("no");
        co_return value + 1;
    }
};

}  // namespace

TEST_F(FrameLoopTest, AFunctionThatReturnsAPromiseReadsFromTopToBottom) {
    Loader& loader = SceneObject::Create("loader").Add<Loader>();
    const Deferred<int> source;
    const Promise<int> good = loader.Load(source.promise(), false);
    const Promise<int> bad = loader.Load(source.promise(), true);
    // The source has failed already, so this one is over before the call returns, without a "got".
    const Promise<int> rejected = loader.Load(Promise<int>::Rejected("source"), false);
    EXPECT_EQ(TakeEvents(), (Events{"begin", "begin", "begin"}));
    EXPECT_EQ(rejected.failure().message, "source");

    source.Resolve(1);  // goes on inside this call
    EXPECT_EQ(TakeEvents(), (Events{"got 1", "got 1"}));
    application.RunFrame();
    EXPECT_EQ(good.value(), 2);
    EXPECT_EQ(bad.failure().message, "no");

    // The source has its value by now, so this call runs through to the wait for the next frame,
    // where the removal catches it.
    const Promise<int> silent = loader.Load(source.promise(), false);
    silent.Finally([] { Note("never"); });
    loader.object().RemoveNow();
    application.RunFrame();
    application.RunFrame();
    // The promise of a removed component never settles, and even Finally isn't run; nothing that
    // must happen may depend on it.
    EXPECT_TRUE(silent.isPending());
    EXPECT_EQ(TakeEvents(), (Events{"begin", "got 1"}));
}

TEST_F(FrameLoopTest, AFunctionThatReturnsAPromiseBelongsToTheFirstComponentItTakes) {
    // Not a component itself, so the function's life hangs on the listener among its parameters,
    // though it never uses it.
    struct Record {
        Promise<> Load(int frames, Component& /*listener*/) {
            for (; frames > 0; --frames) co_await NextFrame();
            Note("loaded");
        }
    } record;
    Actor& listener = MakeActor();
    record.Load(1, listener);
    record.Load(2, listener);
    application.RunFrame();
    // The first load is done after one frame; the second still waits for another and is dropped
    // here.
    listener.object().RemoveNow();
    application.RunFrame();
    EXPECT_EQ(TakeEvents(), (Events{"loaded"}));
}

TEST_F(FrameLoopTest, TransformsFollowTheirParentsAndKeepTheWorldPlaceOnRequest) {
    SceneObject& parent = SceneObject::Create("parent");
    SceneObject& child = SceneObject::Create("child", &parent);
    child.transform.SetLocalPosition({1, 0, 0});
    parent.transform.SetLocalPosition({10, 0, 0});
    parent.transform.SetLocalRotation(glm::angleAxis(glm::radians(90.f), Vector3(0, 0, 1)));
    parent.transform.SetLocalScale({2, 2, 2});
    const auto isAt = [&](Vector3 point) { return glm::distance(child.transform.position(), point) < 1e-5f; };
    // The child's (1, 0, 0) is scaled to (2, 0, 0), turned to (0, 2, 0) and moved by 10.
    EXPECT_TRUE(isAt({10, 2, 0}));  // a positive turn about z takes right to up
    child.SetParent(nullptr, true);
    parent.transform.SetLocalPosition({0, 0, 0});
    EXPECT_TRUE(isAt({10, 2, 0}));
    // Without the request the local place (10, 2, 0) is kept and read anew under the parent:
    // scaled to (20, 4, 0), then turned to (-4, 20, 0).
    child.SetParent(&parent);
    EXPECT_TRUE(isAt({-4, 20, 0}));
}
