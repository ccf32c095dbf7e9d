/*
 * Checks the animator through templates written as XML. A test instantiates one, sets parameters
 * or plays a state, lets time pass and compares the current state, the moved values and the
 * handlers called. Time passes either through the application, which runs whole frames, or through
 * Update, which takes exact seconds and suits checks of single steps. Handlers leave their names
 * in a string, so both their order and their number are checked. One test builds a small binary
 * model to move a joint, and the last one reads the faults that a check of a template reports.
 */
#include "engine/core/Files.h"
#include "engine/data/Template.h"
#include "engine/data/Type.h"
#include "engine/draw/ModelInstance.h"
#include "engine/math/Colour.h"
#include "engine/motion/Animator.h"
#include "tests/engine/data/AssetsTest.h"

#include <cmath>

using namespace Engine;

namespace {

// Sits both on the popup and on its panel: the one on the popup hears the events, while the light
// and title of the one on the panel are moved. The handlers each add a word to heard, except
// OnRemoval, whose object is gone afterwards.
struct TestPopup : Component {
    Ref<Animator> animator;
    float light = 0;
    std::string title;
    std::string heard;
    void OnOpened() { heard += "opened "; }
    void OnHalf() { heard += "half "; }
    // Turns off the object whose animator is just calling it, so the animator has to bear being
    // stopped in the middle of its own events.
    void OnClosed() {
        heard += "closed ";
        object().SetActive(false);
    }
    // Plays another state from within an event of the current one. Whatever the old state had
    // still to call must then be dropped.
    void OnAgain() {
        heard += "again ";
        animator->Play("Open");
    }
    void OnRemoval() { object().RemoveNow(); }
    ENGINE_DESCRIBE(TestPopup, (Component), animator, light, title, OnOpened, OnHalf, OnClosed, OnAgain,
                    OnRemoval)
};

ENGINE_TYPE(TestPopup)

class AnimatorTest : public AssetsTest {
protected:
    /// Makes a popup with an animator; its panel lies below.
    TestPopup& Make(const std::string& animator) {
        // The animator's text goes between the popup and its panel, so paths such as Panel/light
        // start at the object that holds the animator.
        Write("templates/Popup.xml",
              "<Object><TestPopup/>" + animator + "<Object name='Panel'><TestPopup/></Object></Object>");
        return *Resources::Load<Template>("Popup")->Instantiate().Find<TestPopup>();
    }
    static float scaleOf(const TestPopup& popup) {
        return popup.object().FindChild("Panel")->transform.localScale().x;
    }
};

// Open lasts one second, up to its last key. OnOpened has no time and so comes at the end, after
// OnHalf. Close has a single key and therefore starts from the value it finds. A transition
// without a condition is taken when its state has ended, and the one outside the states holds for
// whichever state is current. It does not restart Open while IsShown stays true.
const std::string popupStates = R"(
<Animator id="animator" isUnscaled="true">
    <states name="Closed"><moves what="Panel/active" keys="0 false"/></states>
    <states name="Open">
        <moves what="Panel/active" keys="0 true"/>
        <moves what="Panel/scale" keys="0 0.5, 0.5 1 QuadOut"/>
        <moves what="Panel/light" keys="0 0, 1 4"/>
        <moves what="Panel/title" keys="0 Hi, 0.5 there"/>
        <calls handler="OnOpened"/>
        <calls handler="OnHalf" at="0.5"/>
        <transitions to="Close" when="!IsShown"/>
    </states>
    <states name="Close">
        <moves what="Panel/scale" keys="0.25 0"/>
        <calls handler="OnClosed"/>
        <transitions to="Closed"/>
    </states>
    <transitions to="Open" when="IsShown"/>
</Animator>)";

}  // namespace

TEST_F(AnimatorTest, PlaysStatesAndCallsTheirEvents) {
    TestPopup& popup = Make(popupStates);
    const SceneObject& panel = *popup.object().FindChild("Panel");
    Animator& animator = *popup.animator;
    // The game's clock stands still, but this animator is unscaled and must run all the same.
    application.clock.timeScale = 0;
    EXPECT_EQ(animator.currentState(), "Closed");
    EXPECT_TRUE(panel.isActive());
    // Closed is the current state from the beginning, yet its key at 0 takes effect only with the
    // first update.
    animator.Update(0);
    EXPECT_FALSE(panel.isActive());

    animator.Set("IsShown", true);
    // The frame that takes the transition leaves Open at its very start, so the keys at 0 are what
    // is seen.
    application.RunFrame();
    EXPECT_EQ(animator.currentState(), "Open");
    EXPECT_TRUE(panel.isActive());
    EXPECT_EQ(scaleOf(popup), 0.5f);
    EXPECT_EQ(panel.Find<TestPopup>()->title, "Hi");

    application.RunFor(0.25);
    EXPECT_NEAR(animator.normalisedTime(), 0.25, 1e-6);
    // Half of the way to the key at 0.5 has passed. QuadOut makes of it 1 - 0.5 * 0.5 = 0.75, and
    // 0.5 + 0.75 * 0.5 = 0.875. The light has no easing and is at a quarter of 4.
    EXPECT_NEAR(scaleOf(popup), 0.875f, 1e-4f);
    EXPECT_NEAR(panel.Find<TestPopup>()->light, 1, 1e-4f);
    EXPECT_EQ(popup.heard, "");
    application.RunFor(1);
    EXPECT_EQ(popup.heard, "half opened ");
    // A state that does not loop stays current after its end, and its time goes on beyond 1.
    EXPECT_GT(animator.normalisedTime(), 1);
    EXPECT_EQ(scaleOf(popup), 1);
    EXPECT_EQ(panel.Find<TestPopup>()->title, "there");

    // What has ended is free for others, and a key without one before it begins where the value is.
    popup.object().FindChild("Panel")->transform.SetLocalScale(Vector3(2));
    application.RunFrame();
    EXPECT_EQ(scaleOf(popup), 2);
    popup.heard.clear();
    animator.Set("IsShown", false);
    // One frame takes the transition, then half of the 0.25 seconds pass: from 2 towards 0 the
    // scale is near 1.
    application.RunFor(0.125 + 1.0 / 60);
    EXPECT_NEAR(scaleOf(popup), 1, 0.1f);
    application.RunFor(0.25);
    EXPECT_EQ(popup.heard, "closed ");
    EXPECT_FALSE(popup.object().isActive());
}

TEST_F(AnimatorTest, KeepsItsStateWhileInactive) {
    TestPopup& popup = Make(popupStates);
    popup.animator->Set("IsShown", true);
    application.RunFor(0.25);
    const double time = popup.animator->normalisedTime();
    popup.object().SetActive(false);
    application.RunFor(3);
    EXPECT_EQ(popup.animator->currentState(), "Open");
    // Equal to the last bit, as no time at all may pass for an inactive object.
    EXPECT_EQ(popup.animator->normalisedTime(), time);
    EXPECT_EQ(popup.heard, "");
    popup.object().SetActive(true);
    // Together with the 0.25 seconds from before this goes beyond the end, so each event comes
    // once and none was lost by the pause.
    application.RunFor(1);
    EXPECT_EQ(popup.heard, "half opened ");
}

TEST_F(AnimatorTest, FadesFromOneStateIntoAnother) {
    TestPopup& popup = Make(R"(<Animator id="animator">
    <states name="A" isLooping="true"><moves what="Panel/light" keys="0 0, 0.5 10, 1 0"/></states>
    <states name="B" seconds="1"><moves what="Panel/light" keys="0 100"/><moves what="Panel/rotation" keys="0 0 0 90"/></states>
    <transitions to="B" when="Go" fade="0.5"/>
</Animator>)");
    const SceneObject& panel = *popup.object().FindChild("Panel");
    application.RunFor(0.5);
    popup.animator->Trigger("Go");
    // This frame still moves A by 1/60 of a second and begins the fade, which is why that share
    // appears in the sum below.
    application.RunFrame();
    EXPECT_EQ(popup.animator->currentState(), "A");
    // Half of the fade of 0.5 seconds. A runs on meanwhile and has come down to about 4.67, so the
    // light is about 2.33 + 50. A does not move the rotation, so B turns the panel half of the way
    // from where it was.
    application.RunFor(0.25);
    // Half of where A has got to by then, and half of B.
    EXPECT_NEAR(panel.Find<TestPopup>()->light, (10 - 20 * (0.25 + 1.0 / 60)) / 2 + 50, 0.01);
    EXPECT_NEAR(ToEulerAngles(panel.transform.localRotation()).z, 45, 0.1f);
    application.RunFor(0.25);
    EXPECT_EQ(popup.animator->currentState(), "B");
    EXPECT_EQ(panel.Find<TestPopup>()->light, 100);
    // B's own time began with the fade and not after it: 0.5 of its 1 second.
    EXPECT_NEAR(popup.animator->normalisedTime(), 0.5, 1e-6);
}

TEST_F(AnimatorTest, TakesTransitionsByTheirConditions) {
    TestPopup& popup = Make(R"(<Animator id="animator">
    <states name="Idle">
        <transitions to="Gold" when="Stars > 2, !IsLocked"/>
        <transitions to="Silver" when="Stars = 2"/>
        <transitions to="Late" when="Late" after="0.5"/>
    </states>
    <states name="Gold" seconds="0.1"><transitions to="Idle"/></states>
    <states name="Silver"/>
    <states name="Late"/>
    <transitions to="Idle" when="Home"/>
    <transitions to="Silver" when="Flash"/>
</Animator>)");
    Animator& animator = *popup.animator;
    // Updates the animator alone, by exact seconds. With 0 no time passes, but the transitions are
    // still looked at.
    const auto after = [&](double seconds = 0) {
        animator.Update(seconds);
        return animator.currentState();
    };
    animator.Set("Stars", 3);
    animator.Set("IsLocked", true);
    // Conditions parted by a comma must all hold: there are enough stars, but the lock is on.
    EXPECT_EQ(after(), "Idle");
    animator.Set("IsLocked", false);
    EXPECT_EQ(after(), "Gold");
    EXPECT_EQ(after(0.05), "Gold");
    animator.Set("Stars", 2);
    // Gold ends after 0.05 + 0.05 seconds. Stars is 2 already, but one update takes one
    // transition, so Idle is seen first and Silver only after the next.
    EXPECT_EQ(after(0.05), "Idle");
    EXPECT_EQ(after(), "Silver");

    // A trigger counts once, is lost on an inactive object, and may begin its own state anew.
    animator.Set("Stars", 0);
    animator.Trigger("Home");
    EXPECT_EQ(after(), "Idle");
    popup.object().SetActive(false);
    animator.Trigger("Flash");
    popup.object().SetActive(true);
    EXPECT_EQ(after(), "Idle");
    animator.Trigger("Flash");
    EXPECT_EQ(after(), "Silver");
    // A state without moves or seconds has no length and counts as ended at once.
    EXPECT_GE(animator.normalisedTime(), 1);

    animator.Trigger("Home");
    animator.Reset();
    EXPECT_EQ(after(), "Idle");
    EXPECT_EQ(animator.Get("Home"), 0);
}

TEST_F(AnimatorTest, LetsItsEventsChangeEverything) {
    TestPopup& popup = Make(R"(<Animator id="animator">
    <states name="Open" seconds="0.5"><calls handler="OnHalf" at="0"/></states>
    <states name="Restart"><calls handler="OnAgain"/><calls handler="OnOpened"/></states>
    <states name="Loop" isLooping="true" seconds="0.25" speed="2"><calls handler="OnHalf" at="0.125"/></states>
    <states name="Remove"><calls handler="OnRemoval"/><calls handler="OnOpened"/></states>
</Animator>)");
    popup.animator->Play("Restart");
    // Restart ends at once and its first handler plays Open, whose call at 0 follows. OnOpened is
    // missing from what was heard, as its state had been left by then.
    application.RunFor(0.1);
    EXPECT_EQ(popup.animator->currentState(), "Open");
    EXPECT_EQ(popup.heard, "again half ");

    popup.heard.clear();
    popup.animator->Play("Loop", 0.75);
    // At double speed 0.5 seconds are 1 second of the state, or four rounds of 0.25, and each
    // round passes the call once.
    application.RunFor(0.5);
    EXPECT_EQ(popup.heard, "half half half half ");

    popup.heard.clear();
    // The plain reference must not be used once the object is removed, whereas this one then turns
    // false. OnOpened comes after OnRemoval and must not reach the removed component.
    const Ref<TestPopup> reference = popup;
    popup.animator->Play("Remove");
    application.RunFrame();
    EXPECT_FALSE(reference);
}

// A model of one joint that its clips turn about y and lift.
std::string GlbOfAnArm() {
    // Sine and cosine of 45 degrees: a quaternion holds half of the angle, so this makes a turn of
    // 90 about y.
    const float half = std::sqrt(0.5f);
    // Sixteen floats, 64 bytes: the times take 8, the rotations 32 and the positions 24. The
    // accessors below start at 0, 8 and 40 accordingly, so a change here needs one there.
    const float numbers[] = {0.5f, 1.5f,                          // times
                             0,    0,    0, 1, 0, half, 0, half,  // rotations: none, 90 degrees
                             0,    0,    0, 0, 2, 4};             // positions
    std::string json =
        R"({"asset":{"version":"2.0"},"scene":0,"scenes":[{"nodes":[0]}],"nodes":[{"name":"arm"}],
"buffers":[{"byteLength":64}],"bufferViews":[{"buffer":0,"byteLength":64}],"accessors":[
{"bufferView":0,"componentType":5126,"count":2,"type":"SCALAR","min":[0.5],"max":[1.5]},
{"bufferView":0,"byteOffset":8,"componentType":5126,"count":2,"type":"VEC4"},
{"bufferView":0,"byteOffset":40,"componentType":5126,"count":2,"type":"VEC3"}],"animations":[
{"name":"Turn","samplers":[{"input":0,"output":1}],"channels":[{"sampler":0,"target":{"node":0,"path":"rotation"}}]},
{"name":"Lift","samplers":[{"input":0,"output":2,"interpolation":"STEP"}],
"channels":[{"sampler":0,"target":{"node":0,"path":"translation"}}]}]})";
    // The parts of a GLB file must have lengths divisible by four, and its text is filled up with
    // spaces: 701 bytes would become 704.
    json.resize((json.size() + 3) / 4 * 4, ' ');
    std::string glb;
    // Copies the words as they lie in memory, which fits the format on a little-endian machine.
    const auto add = [&](std::initializer_list<uint32_t> words) {
        for (const uint32_t word : words) glb.append(reinterpret_cast<const char*>(&word), 4);
    };
    const auto length = static_cast<uint32_t>(json.size());
    // The third word is the length of the whole file: 12 bytes of header, 8 before each of the two
    // parts, the text and the 64 bytes of numbers.
    add({0x46546C67, 2, 12 + 8 + length + 8 + 64, length, 0x4E4F534A});
    glb += json;
    add({64, 0x004E4942});
    return glb.append(reinterpret_cast<const char*>(numbers), 64);
}

TEST_F(AnimatorTest, MovesTheJointsOfAModel) {
    Write("models/Arm.glb", GlbOfAnArm());
    Write("templates/Arm.xml", R"(<Object><Animator>
    <states name="Turn" clip="Turn"><transitions to="Lift" when="Up" fade="0.5"/></states>
    <states name="Lift" clip="Lift"/>
</Animator><ModelInstance model="Arm"/></Object>)");
    SceneObject& root = Resources::Load<Template>("Arm")->Instantiate();
    Animator& animator = *root.Find<Animator>();
    const Transform& arm = root.FindChild("arm")->transform;
    // Halfway between the keys at 0.5 and 1.5 the turn is 45 degrees, which mirrored is -45, or
    // 315.
    animator.Update(1);
    // The model's z points the other way, and so do its turns about y.
    EXPECT_NEAR(ToEulerAngles(arm.localRotation()).y, 315, 0.01f);
    animator.Trigger("Up");
    // Takes the transition without moving time, so that the next update covers the whole fade and
    // reaches Lift's last key at 1.5.
    animator.Update(0);
    animator.Update(1.5);
    EXPECT_EQ(animator.currentState(), "Lift");
    EXPECT_EQ(arm.localPosition(), Vector3(0, 2, -4));
    EXPECT_NEAR(ToEulerAngles(arm.localRotation()).y, 270, 0.01f);  // which the clip leaves alone
    // This start lies before the last key, and STEP holds the first position until then. A linear
    // track would already have lifted the joint in part.
    animator.Play("Lift", 0.9);
    animator.Update(0);
    EXPECT_EQ(arm.localPosition(), Vector3(0));
}

TEST_F(AnimatorTest, FindsWhatLeadsNowhere) {
    // Puts the piece into state A and joins the texts of all faults; an empty result means that
    // there are none.
    const auto faults = [&](const std::string& inner) {
        const std::string file =
            Write("templates/Faulty.xml", "<Object><TestPopup/><Animator><states name='A'>" + inner +
                                              "</states></Animator></Object>");
        std::string text;
        for (const auto& fault : Template::Check(file)) text += fault.text;
        return text;
    };
    // The same frame with a correct piece has no faults, so those below come from the pieces
    // themselves.
    EXPECT_EQ(faults("<moves what='light' keys='0 1, 1 2 SineIn'/><calls handler='OnOpened'/>"), "");
    // Each piece has one mistake, and the word beside it must occur in the message. Panel/scale is
    // one here because this template has no panel.
    for (const auto& [inner, word] : {std::pair("<moves what='Panel/scale' keys='0 1'/>", "Panel/scale"),
                                      {"<moves what='lihgt' keys='0 1'/>", "lihgt"},
                                      {"<moves what='light' keys='0 bright'/>", "bright"},
                                      {"<moves what='light' keys='0 1 SineUp'/>", "SineUp"},
                                      {"<moves what='light' keys='soon 1'/>", "soon"},
                                      {"<moves what='light' keys='1 1, 0 1'/>", "order"},
                                      {"<calls handler='OnOpend'/>", "OnOpend"},
                                      {"<transitions to='B'/>", "\"B\""},
                                      {"<transitions to='A' when='Stars > many'/>", "many"}})
        EXPECT_NE(faults(inner).find(word), std::string::npos) << inner << ": " << faults(inner);
    // The piece closes A and opens B, so that the surrounding text closes B and the XML stays
    // whole.
    EXPECT_NE(faults("</states><states name='B' clip='Ride'>").find("Ride"), std::string::npos);
}
