#pragma once

#include "engine/core/Random.h"
#include "engine/draw/EffectRenderer.h"
#include "engine/math/Gradient.h"

namespace Engine {

/// Throws many small pictures, such as dust, dirt, sparks or confetti. Where two values are given for the
/// start of a particle, it gets one between them by chance.
class ParticleSystem : public EffectRenderer {
public:
    struct Particle {
        Vector3 position;  ///< in the world, or with `isLocal` relative to the object
        Vector3 velocity;  ///< in the same way, in metres per second
        float size;        ///< width at its start, in metres
        float rotation;    ///< in degrees, to the left
        float spin;        ///< in degrees per second
        Colour colour;     ///< at its start
        float life;        ///< seconds from its start to its end
        float remaining;   ///< seconds that are left of them
        uint32_t seed;     ///< a random number that it keeps
    };

    struct Burst {
        float time = 0;      ///< seconds from the start of playing
        int count = 10;      ///< particles
        int cycles = 1;      ///< how often it comes; 0 for as long as the system plays
        float interval = 1;  ///< seconds from one time to the next
        ENGINE_DESCRIBE(Burst, (), time, count, cycles, interval)
    };

    enum class Shape {
        Cone,    ///< from a disc, along the object's up axis and up to `angle` away from it
        Circle,  ///< from an upright disc that faces the camera, outwards
        Box      ///< from anywhere in a box, along the object's up axis
    };
    BOOST_DESCRIBE_NESTED_ENUM(Shape, Cone, Circle, Box)

    // --- When particles are thrown

    bool playsWhenShown = true;
    float duration = 0;          ///< seconds; 0 to play until somebody stops it
    float rateOverTime = 0;      ///< particles per second
    float rateOverDistance = 0;  ///< particles per metre that the object moves
    std::vector<Burst> bursts;
    int mostParticles = 200;  ///< that live at a time; when there are as many, no new ones come
    uint32_t seed = 0;        ///< the same one gives the same particles; 0 takes another one for each playing

    // --- How they start

    Shape shape = Shape::Cone;
    float radius = 0;          ///< of the disc, in metres
    float angle = 20;          ///< in degrees
    Vector3 box{1};            ///< edges in metres
    Vector2 life{1, 1};        ///< seconds: the shortest and the longest, and so on
    Vector2 size{0.2f, 0.2f};  ///< width in metres
    Vector2 speed{1, 1};       ///< metres per second
    Vector2 rotation{0, 0};    ///< degrees
    Vector2 spin{0, 0};        ///< degrees per second
    Colour colour = Colour::white;
    Colour otherColour = Colour::white;
    float sizeFactor = 1;
    float speedFactor = 1;

    // --- What becomes of them

    bool isLocal = false;     ///< they go along with the object
    float gravity = 0;        ///< downwards, in m/s²
    float drag = 0;           ///< how fast they lose their speed: to a third in 1 / drag seconds
    Curve sizeOverLife;       ///< factor from its start (0) to its end (1)
    Gradient colourOverLife;  ///< the same
    /// Pictures side by side on the texture, of which each particle shows one.
    int pictures = 1;

    /// Those that live, the oldest first. They can be changed and removed.
    std::vector<Particle> particles;
    /// Seconds since it began to play. Set it to 0 and its bursts come once more.
    double time = 0;

    /// Begins from time 0; nothing happens when it plays already.
    void Play();
    /// No new particles come. Those that live go on.
    void Stop() { plays = false; }
    bool isPlaying() const { return plays; }
    void Clear() { particles.clear(); }
    /// Throws particles from a point in the world, whether or not it plays.
    void Emit(int count, const Vector3& position);

    void OnShow() override;
    void OnHide() override;
    void OnFixedStep() override;

    Bounds bounds() const override;
    void Collect(const Camera& camera, std::vector<DrawCall>& calls) override;

    ENGINE_DESCRIBE(ParticleSystem, (EffectRenderer), playsWhenShown, duration, rateOverTime,
                    rateOverDistance, bursts, mostParticles, seed, shape, radius, angle, box, life, size,
                    speed, rotation, spin, colour, otherColour, sizeFactor, speedFactor, isLocal, gravity,
                    drag, sizeOverLife, colourOverLife, pictures)

private:
    void MoveParticles(float seconds);
    void EmitFor(float seconds);
    Particle* Add();  ///< none when there are too many
    float SizeOf(const Particle& particle) const;

    bool plays = false;
    float owed = 0;  ///< the share of the next particle that the rates have given so far
    std::optional<Random> random;
    Mesh mesh;
};

}  // namespace Engine
