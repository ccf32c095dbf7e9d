#pragma once

#include "engine/core/Component.h"
#include "engine/core/Layers.h"
#include "engine/data/Describe.h"
#include "engine/draw/Image.h"
#include "engine/draw/Texture.h"
#include "engine/math/Colour.h"
#include "engine/math/Rect.h"

#include <memory>
#include <optional>
#include <vector>

#include <glm/mat4x4.hpp>

namespace Engine {

/// A straight line from a point into a direction of length 1.
struct Ray {
    Vector3 origin;
    Vector3 direction;

    /// Where it meets the plane z = depth; none when it runs beside it or away from it.
    std::optional<Vector3> AtDepth(float depth) const;
};

/// Looks along its object's forward axis and draws what it sees onto the screen or into a texture. Points on
/// the screen are in pixels from its lower left corner; their z is the distance from the camera, along its
/// forward axis.
class Camera : public Component {
public:
    enum class Background {
        Sky,     ///< the sky of the Atmosphere
        Colour,  ///< backgroundColour
        Depth,   ///< what other cameras have drawn, all of it farther away than anything that this one draws
        None     ///< what other cameras have drawn, which may lie in front
    };

    BOOST_DESCRIBE_NESTED_ENUM(Background, Sky, Colour, Depth, None)

    bool isOrthographic = false;
    float orthographicSize = 5;  ///< half the visible height in metres
    float fieldOfView = 36;      ///< the vertical angle in degrees
    float nearPlane = 0.1f;
    float farPlane = 2000;

    float depth = 0;  ///< cameras with a higher one draw over those with a lower one
    /// One bit for each layer of objects that it sees.
    uint32_t layers = ~(1u << Layers::Interface | 1u << Layers::Studio);
    /// When set, it sees only this object and what is below it. Light and air come from there, too, or else
    /// from wherever there are some.
    Ref<SceneObject> root;
    /// When set, it draws into this texture, of whatever size that has, before the screen is drawn. What it
    /// leaves free stays transparent.
    std::shared_ptr<Texture> target;
    /// What it draws there stays as it is: its object is removed after the first time.
    bool drawsOnce = false;
    Rect viewport{0, 0, 1, 1};  ///< the share of the screen that it fills; may lie partly outside
    Background background = Background::Sky;
    Colour backgroundColour = Colour::black;
    /// Bright things glow into their surroundings and corners are darker, in all that was drawn so far.
    bool hasLensEffects = false;
    /// From 0 to 1: how much of all that was drawn so far is blurred before it draws.
    float blur = 0;
    /// Other cameras that see the interface do not draw before it.
    bool isInterfaceAlone = false;

    /// The first camera that draws onto the screen; none when there is none.
    static Camera* Main();
    /// All that draw onto the screen now, in the order in which they do.
    static std::vector<Camera*> OnScreen();
    /// All that draw into textures now, in the order in which they do.
    static std::vector<Camera*> IntoTextures();

    float pixelWidth() const { return viewport.width * pictureSize().x; }
    float pixelHeight() const { return viewport.height * pictureSize().y; }
    float aspect() const { return pixelWidth() / pixelHeight(); }

    Vector3 ScreenToWorld(const Vector3& point) const;
    Vector3 WorldToScreen(const Vector3& point) const;
    /// The same as a share of what the camera fills: (0, 0) lower left, (1, 1) upper right.
    Vector3 WorldToViewport(const Vector3& point) const;
    /// What the eye behind a point on the screen sees.
    Ray ScreenToRay(const Vector2& point) const;

    bool Sees(int layer) const { return layers >> layer & 1; }

    /// From the world to the camera's own axes.
    glm::mat4 viewMatrix() const;
    /// From there into the cube from -1 to 1 that is drawn.
    glm::mat4 projectionMatrix() const { return ProjectionMatrix(aspect()); }
    glm::mat4 ProjectionMatrix(float aspect) const;

    /// Draws a picture of its own of any size, whether or not the camera is active. Nothing reaches the
    /// screen. What a transparent background colour leaves free stays transparent.
    Image TakePicture(int width, int height) const;

    ENGINE_DESCRIBE(Camera, (Component), isOrthographic, orthographicSize, fieldOfView, nearPlane, farPlane,
                    depth, layers, viewport, background, backgroundColour, hasLensEffects, blur)

private:
    static std::vector<Camera*> Active(bool hasTarget);
    Vector2 pictureSize() const;  ///< of the whole screen or texture that it draws onto, in pixels
};

}  // namespace Engine
