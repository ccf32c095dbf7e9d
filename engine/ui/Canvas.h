#pragma once

#include "engine/data/Describe.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/ui/Brush.h"

namespace Engine {

class Rectangle;

/// A surface for everything that has a Rectangle. It lays out and draws what stands below its object.
///
/// A canvas has at least 1280 x 720 units; a screen of another shape has more in one direction. A canvas
/// inside another one is a part of it with a drawing order of its own, so that models can stand between the
/// two.
class Canvas : public Renderer {
public:
    enum class Kind {
        Overlay,  ///< covers all cameras of the world
        Camera,   ///< fills the view of `camera`: models can stand before it
        World     ///< stands where its object does; a unit is a metre times its scale
    };
    BOOST_DESCRIBE_NESTED_ENUM(Kind, Overlay, Camera, World)

    Kind kind = Kind::Overlay;
    float depth = 0;       ///< of an overlay: the higher one covers the others
    float blurBehind = 0;  ///< of an overlay: blurs all that it covers, 0 to 1
    /// Overlays below it are not seen, such as that of a race below its result.
    bool isAlone = false;
    bool takesKeys = false;  ///< the player can choose among its controls by keys and controllers
    Ref<Camera> camera;
    float distance = 10;  ///< from the camera, in metres

    static constexpr Vector2 leastSize{1280, 720};

    /// Those that are shown, in the order in which they came.
    static const std::vector<Canvas*>& Shown();

    /// Pixels of the screen for one unit.
    float scale() const { return pixelsPerUnit; }
    /// The free room at left, bottom, right and top, in units, that notches and round corners take.
    const Vector4& margins() const { return marginsOfScreen; }
    /// The camera that sees it.
    Camera* viewer() const;
    /// The canvas that this one is a part of; itself when it is none.
    const Canvas& root() const;

    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;
    void OnLateFrame() override;
    /// For a graphic of this canvas while it draws: draws an object of another one too, in its place.
    void DrawAsWell(SceneObject& other);

    Bounds bounds() const override;
    void Collect(const Camera& camera, std::vector<DrawCall>& calls) override;

    ENGINE_DESCRIBE(Canvas, (Component), kind, depth, blurBehind, isAlone, takesKeys, camera, distance,
                    sortingLayer, drawingOrder)

private:
    void FitToView();
    void DrawBelow(SceneObject& object);

    Ref<Canvas> parentCanvas;
    Ref<Camera> overlayCamera;
    float pixelsPerUnit = 1;
    Vector4 marginsOfScreen{0};

    Mesh mesh;
    Brush brush;
    glm::mat4 fromWorld{1};
    std::vector<std::unique_ptr<Material>> batchMaterials;
};

}  // namespace Engine
