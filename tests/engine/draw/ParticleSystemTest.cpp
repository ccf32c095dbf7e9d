/*
 * Runs a particle system frame by frame and counts or measures what it has thrown. The fixture
 * owns the Application and one system; a test sets the system's public fields and then lets frames
 * pass with CountAfter. The numbers rest on 60 frames for each second. Since a test goes on with
 * the same system, its clock and particles carry over from one check to the next unless Clear,
 * Stop or Play comes between.
 */
#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/draw/Camera.h"
#include "engine/draw/ParticleSystem.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

class ParticleSystemTest : public testing::Test {
protected:
    // Long enough that no particle dies while a test counts, unless the test sets a shorter life.
    ParticleSystemTest() { system.life = {100, 100}; }

    size_t CountAfter(int steps) {
        for (int i = 0; i < steps; ++i) application.RunFrame();
        return system.particles.size();
    }

    Application application;
    // Must stay below application: members are made in the order of their declaration, and the
    // object needs the Application.
    ParticleSystem& system = SceneObject::Create("Dust").Add<ParticleSystem>();
};

}  // namespace

TEST_F(ParticleSystemTest, ThrowsByTimeAndAllAlongItsWay) {
    system.rateOverTime = 30;
    EXPECT_NEAR(static_cast<double>(CountAfter(60)), 30, 1);
    system.rateOverTime = 0;
    system.rateOverDistance = 10;
    system.speed = {0, 0};
    system.Clear();
    system.object().transform.SetPosition({2, 0, 0});
    // 2 m in one frame at 10 for each metre.
    EXPECT_NEAR(static_cast<double>(CountAfter(1)), 20, 1);
    // The list begins near the new place and goes back along the way. Each particle may lie up to
    // 0.21 m behind the one before it, which also lets the first be at 2.
    float last = 2.2f;
    for (const auto& particle : system.particles) {
        EXPECT_NEAR(particle.position.x, last - 0.1f, 0.11f);
        last = particle.position.x;
    }
    // Whoever is put somewhere else leaves nothing between.
    system.Clear();
    // 498 m within one frame counts as being put there and not as a way travelled.
    system.object().transform.SetPosition({500, 0, 0});
    EXPECT_EQ(CountAfter(1), 0u);
}

TEST_F(ParticleSystemTest, BurstsAsOftenAsAsked) {
    system.bursts = {{.time = 0, .count = 3, .cycles = 2, .interval = 0.5f}};
    EXPECT_EQ(CountAfter(1), 3u);
    // The bursts at 0 s and 0.5 s have both come; more frames add nothing.
    EXPECT_EQ(CountAfter(100), 6u);
    system.bursts.front().cycles = 0;  // for ever, but what was missed does not come
    // The clock goes from about 1.7 s to 2.7 s. The bursts at 2 s and 2.5 s bring 6 more, those of
    // 1 s and 1.5 s are not made up for.
    EXPECT_EQ(CountAfter(60), 12u);
    system.bursts.front().cycles = 1;
    EXPECT_EQ(CountAfter(60), 12u);
    // Setting back the clock lets the single burst at 0 come again.
    system.time = 0;
    EXPECT_EQ(CountAfter(60), 15u);
}

TEST_F(ParticleSystemTest, EndsAndBeginsAgain) {
    system.bursts = {{.count = 5}};
    system.duration = 0.5f;
    system.life = {1, 1};
    // After 0.67 s the system has ended, but its particles live for a whole second and are gone
    // only at frame 65.
    EXPECT_EQ(CountAfter(40), 5u);
    EXPECT_FALSE(system.isPlaying());
    EXPECT_EQ(CountAfter(25), 0u);
    system.Play();
    EXPECT_EQ(CountAfter(1), 5u);
    system.object().SetActive(false);
    EXPECT_EQ(system.particles.size(), 0u);
    system.object().SetActive(true);
    // Switching the object off removed the particles; switching it on starts the system from the
    // beginning, without Play.
    EXPECT_EQ(CountAfter(1), 5u);
}

TEST_F(ParticleSystemTest, RepeatsItselfOnlyWithASeedOfItsOwn) {
    system.rateOverTime = 60;
    system.radius = 1;
    // Starts from nothing each time. The seed is set before Play, so that the whole run uses it.
    // Seed 0 stands for a new one at every start.
    const auto play = [&](uint32_t seed) {
        system.Stop();
        system.Clear();
        system.seed = seed;
        system.Play();
        CountAfter(10);
        return system.particles.back().position;
    };
    const Vector3 first = play(7);
    EXPECT_EQ(play(7), first);
    EXPECT_NE(play(8), first);
    const Vector3 other = play(0);
    EXPECT_NE(play(0), other);
}

TEST_F(ParticleSystemTest, ThrowsFromAPointUntilThereAreTooMany) {
    system.mostParticles = 5;
    system.gravity = 10;
    system.speed = {0, 0};
    system.Stop();
    // Emit works even while the system is stopped, which keeps other particles out of the count.
    system.Emit(3, {4, 5, 6});
    EXPECT_EQ(system.particles.back().position, Vector3(4, 5, 6));
    system.Emit(3, {0, 0, 0});
    // Of the second three only two fit; the sixth isn't made and the older ones stay.
    EXPECT_EQ(CountAfter(60), 5u);
    // From a height of 5, less 10 / 2 after one second.
    EXPECT_NEAR(system.particles.front().position.y, 0, 0.1f);  // it fell for a second
    EXPECT_NEAR(system.particles.front().remaining, 99, 1e-3f);
    EXPECT_NEAR(system.bounds().max.x, 4 + 0.14f, 0.01f);

    system.Clear();
    EXPECT_TRUE(system.bounds().isEmpty());
    system.isLocal = true;
    system.object().transform.SetPosition({10, 0, 0});
    system.Emit(1, {4, 5, 6});
    system.object().transform.SetPosition({11, 0, 0});
    // Emit takes a place in the world, which is -6 as seen from the object at 10. A local particle
    // travels along with it: 11 - 6 = 5.
    EXPECT_NEAR(system.bounds().centre().x, 5, 1e-4f);
}

TEST_F(ParticleSystemTest, ShowsOnePictureOfSeveral) {
    // A red and a blue one side by side.
    Image both(2, 1, {255, 0, 0, 255});
    both.At(1, 0) = {0, 0, 255, 255};
    system.texture = std::make_shared<Texture>(both);
    // Smaller copies would mix red and blue.
    system.texture->hasMipmaps = false;
    system.look = EffectRenderer::Look::Plain;
    system.pictures = 2;
    system.size = {4, 4};
    system.Emit(1, {0, 0, 0});
    Camera& camera = SceneObject::Create("Camera").Add<Camera>();
    camera.background = Camera::Background::Colour;
    camera.isOrthographic = true;
    camera.object().transform.SetPosition({0, 0, -5});
    for (const uint32_t seed : {4u, 5u}) {
        system.particles.front().seed = seed;
        // Each picture is read on the side away from the other one, where filtering can't bring in
        // its neighbour. Seed 4 shows the first picture and seed 5 the second.
        const Image::Pixel pixel = camera.TakePicture(20, 20).At(seed == 4 ? 7 : 12, 10);
        EXPECT_EQ(pixel, (seed == 4 ? Image::Pixel{255, 0, 0, 255} : Image::Pixel{0, 0, 255, 255})) << seed;
    }
}
