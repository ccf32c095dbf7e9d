/*
 * Checks the solvers that pose a figure: one for a limb, one for the whole body with its holds,
 * and one that aims a head. Each test starts from the model's own pose, moves a goal, solves and
 * measures in world space how far the parts are from where they should be. Besides arriving, a
 * solution must be steady: small ways give small turns, and equal goals give equal poses.
 */
#include "engine/core/Application.h"
#include "engine/data/Resources.h"
#include "engine/draw/Model.h"
#include "engine/motion/AimSolver.h"
#include "engine/motion/BodySolver.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

float Distance(const SceneObject& object, const Vector3& place) {
    return glm::length(object.transform.position() - place);
}

/// The rider as he was modelled: standing, with his hands in front of him.
class SolverTest : public testing::Test {
protected:
    // Members are built in this order and destroyed in reverse, so the application is there before
    // the objects are created and goes after everything below.
    Application application;
    SceneObject& figure = SceneObject::Create("figure");
    SceneObject& ground = SceneObject::Create("ground");

    void SetUp() override { Resources::Load<Model>("Rider")->Instantiate(figure); }

    // The name must be one of the model's parts, as the result is not checked for null.
    SceneObject& Part(const char* name) { return *figure.FindDescendant(name); }

    BodySolver MakeBody() { return {Part("hand.L"), Part("hand.R"), Part("foot.L"), Part("foot.R")}; }

    // World rotations in the order of the model's parts, so that two poses can be compared index
    // by index.
    std::vector<Quaternion> Pose() {
        std::vector<Quaternion> pose;
        for (const auto& part : Resources::Load<Model>("Rider")->parts)
            pose.push_back(Part(part.name.c_str()).transform.rotation());
        return pose;
    }
};

}  // namespace

TEST_F(SolverTest, ALimbReachesWithoutTearingOrTurningOver) {
    SceneObject &hand = Part("hand.L"), &elbow = Part("forearm.L"), &shoulder = Part("upper_arm.L");
    const LimbSolver arm(hand);
    const Quaternion before = elbow.transform.rotation();
    const Vector3 start = hand.transform.position(), root = shoulder.transform.position();
    // The goal is where the hand already is, so the solver has to find the modelled bend again and
    // not just some bend that reaches.
    arm.Solve(start);
    EXPECT_LT(AngleBetween(before, elbow.transform.rotation()), 0.1f) << "it was there already";

    // All around the shoulder, near and far: the hand arrives, and a small way of it is a small turn.
    Quaternion last = elbow.transform.rotation();
    // The way turns twice about z and by 324 degrees about y. Its length swings between about 0.11
    // and 0.46, which stays within the 0.54 that the stretched arm reaches.
    for (int step = 0; step <= 720; ++step) {
        const auto angle = static_cast<float>(step);
        const Vector3 way = AngleAxis(0.45f * angle, {0, 1, 0}) * AngleAxis(angle, {0, 0, 1}) *
                            Vector3(0.25f + 0.2f * std::sin(angle / 40), 0.1f, 0);
        // Gets the arm from the modelled pose to the start of the path first. Otherwise the first
        // comparison would measure that jump.
        if (step == 0) {
            arm.Solve(root + way);
            last = elbow.transform.rotation();
        }
        arm.Solve(root + way);
        EXPECT_LT(Distance(hand, root + way), 1e-3f) << step;
        // An elbow that flips to the other side would still bring the hand to its goal; only the
        // large turn gives it away.
        EXPECT_LT(AngleBetween(last, elbow.transform.rotation()), 12) << step;
        last = elbow.transform.rotation();
    }

    arm.Solve(root + Vector3(0, 5, 0));
    EXPECT_LT(Distance(hand, root + Vector3(0, 0.54f, 0)), 2e-3f) << "too far: it points there";
    // At the shoulder itself there is no direction to point in, and very near it hardly one.
    // Dividing by such a length must not fill the pose with NaN.
    for (const Vector3& nowhere : {root, root + Vector3(0, 1e-6f, 0)}) {
        arm.Solve(nowhere);
        EXPECT_TRUE(std::isfinite(hand.transform.position().x));
    }
}

TEST_F(SolverTest, ALimbBendsToTheSideThatItIsTold) {
    LimbSolver leg(Part("foot.L"));
    const Vector3 foot = leg.hand->transform.position();
    // The knee is compared with the middle of the line from hip to foot: in front of it means a
    // larger x.
    const Vector3 middle = (leg.upper->transform.position() + foot) / 2.0f;
    EXPECT_GT(leg.lower->transform.position().x, middle.x + 0.1f) << "a knee points ahead";
    // Both directions are turned over together. The foot keeps its place and only the knee changes
    // sides.
    leg.localDirection = -leg.localDirection;
    leg.childDirection = -leg.childDirection;
    leg.Solve(foot);
    EXPECT_LT(leg.lower->transform.position().x, middle.x - 0.1f);
    EXPECT_LT(Distance(*leg.hand, foot), 1e-3f);
}

TEST_F(SolverTest, TheBodyFollowsItsHands) {
    BodySolver body = MakeBody();
    for (BodySolver::Hold* hold : {&body.leftArm, &body.rightArm, &body.leftLeg, &body.rightLeg})
        hold->On(ground);
    // Taken before solving: holds that were just set on the ground lie where the hands and feet
    // are, so the pose should stay.
    const std::vector<Quaternion> rest = Pose();
    body.Solve();
    for (size_t i = 0; i < rest.size(); ++i) EXPECT_LT(AngleBetween(rest[i], Pose()[i]), 0.2f) << i;

    const Vector3 pelvis = body.pelvis->transform.position();
    struct Case {
        Vector3 way;
        bool movesPelvis;
    };
    // The first two ways, about 0.14 and 0.27 long, are left to the arm. The third, about 0.47, is
    // too far for it, so the body has to come along.
    for (const auto& [way, movesPelvis] :
         {Case{{-0.1f, 0.1f, 0}, false}, Case{{0.25f, -0.1f, 0}, false}, Case{{0.3f, 0.3f, 0.2f}, true}}) {
        // The last case may have shifted the pelvis, and each case is to start from the same
        // place.
        body.pelvis->transform.SetPosition(pelvis);
        SceneObject& target = *body.leftArm.target;
        const Vector3 place = target.transform.position();
        target.transform.SetPosition(place + way);
        body.Solve();
        // All four are checked, since a pelvis that follows one hand must not pull the other hand
        // or the feet off their holds.
        for (const BodySolver::Hold* hold : {&body.leftArm, &body.rightArm, &body.leftLeg, &body.rightLeg})
            EXPECT_LT(Distance(*hold->limb.hand, hold->target->transform.position()), 0.01f) << way.x;
        EXPECT_EQ(Distance(*body.pelvis, pelvis) > 1e-4f, movesPelvis)
            << way.x << " " << Distance(*body.pelvis, pelvis);
        target.transform.SetPosition(place);
    }
}

TEST_F(SolverTest, ThePoseDependsOnTheTargetsAlone) {
    BodySolver body = MakeBody();
    body.leftArm.On(ground);
    const Vector3 pelvis = body.pelvis->transform.position();
    const Vector3 place = body.leftArm.target->transform.position();
    const auto solve = [&](const Vector3& way) {
        body.leftArm.target->transform.SetPosition(place + way);
        body.pelvis->transform.SetPosition(pelvis);
        body.Solve();
        return Pose();
    };
    // The same goal before and after a quite different one. The poses are compared without
    // tolerance, so anything kept from the last solution would show.
    const std::vector<Quaternion> expected = solve({0.3f, 0, 0});
    EXPECT_NE(solve({0, 0.6f, 0.3f}), expected);
    EXPECT_EQ(solve({0.3f, 0, 0}), expected);
}

TEST_F(SolverTest, AHeadLooksAtItsGoalAndKeepsItsCrownUp) {
    SceneObject& head = Part("head");
    // Turns directions of the world into those of the head. As modelled the rider looks along x
    // with his crown along y, and the solver wants both as the head's own axes.
    const Quaternion toHead = glm::inverse(head.transform.rotation());
    const AimSolver aim{head, toHead * Vector3(1, 0, 0), toHead * Vector3(0, 1, 0)};
    const Vector3 place = head.transform.position();
    for (const Vector3& way : {Vector3(3, 0, 0), Vector3(2, 1, 1), Vector3(1, -1, -2), Vector3(-2, 0, 1)}) {
        aim.Solve(place + way, place + Vector3(0, 1, 0));
        EXPECT_LT(glm::length(head.transform.rotation() * aim.axis - Normalize(way)), 1e-4f);
        // The steepest ways here rise or fall by 1 in a length of about 2.45, which leaves an
        // upright crown a y of about 0.91. The bound of 0.5 fails once it tilts beyond 60 degrees.
        EXPECT_GT((head.transform.rotation() * aim.poleAxis).y, 0.5f);
    }
}
