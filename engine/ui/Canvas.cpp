/*
 * Turns the objects below a canvas into one mesh, with a draw call for each batch of its brush. In
 * OnLateFrame a root canvas fits its size to the pixels of its viewer and then lays out its
 * rectangles. Collect walks the tree with DrawBelow, where components such as CanvasGroup and
 * ClipArea change the shared brush for whatever is drawn below them. A nested canvas leaves the
 * fitting to its root, but collects a mesh of its own.
 */
#include "engine/ui/Canvas.h"

#include "engine/core/PerRun.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Service.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "engine/draw/Screen.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Chooser.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Rectangle.h"

#include <algorithm>
#include <tuple>

namespace Engine {

ENGINE_TYPE(Canvas, CanvasGroup, ClipArea)

namespace {

constexpr float overlayDepth = 1000;     // beyond that of all cameras of the world
constexpr float overlayDistance = 1000;  // room for models before and behind an overlay
constexpr Rect everything{-1e6f, -1e6f, 2e6f, 2e6f};

PerRun<std::vector<Canvas*>> shownCanvases;

}  // namespace

void CanvasGroup::Draw(Brush& brush) {
    // A group of 0.5 inside one of 0.8 draws at 0.4; with ignoresParents it draws at 0.5.
    brush.opacity = ignoresParents ? alpha : brush.opacity * alpha;
    if (!isInteractable) brush.inkColour = Style::ColourOf("dust");
}

void ClipArea::Draw(Brush& brush) {
    brush.ClipTo(object().FindOrAdd<Rectangle>().rect(), fade);
}

void Canvas::OnCreate() {
    object().FindOrAdd<Rectangle>();
    Service<EventSystem>();  // from now on it hands fingers to canvases
    castsShadow = false;
    // The search begins above this object, so that it cannot find this canvas itself. Parent and
    // kind count at this moment: the overlay camera is made here or not at all.
    if (SceneObject* above = object().parent()) parentCanvas = above->FindInParents<Canvas>();
    if (parentCanvas) {
        // An overlay's camera draws a single layer, so a nested canvas has to share the layer of
        // its parent to be seen.
        object().layer = parentCanvas->object().layer;
    } else if (kind == Kind::Overlay) {
        object().layer = Layers::Interface;
        SceneObject& eye = SceneObject::Create("Camera", &object());
        // The canvas lies halfway to the far plane, which leaves 1000 units on either side of it
        // for models.
        eye.transform.SetLocalPosition({0, 0, -overlayDistance});
        overlayCamera = eye.Add<Camera>();
        overlayCamera->root = object();
        overlayCamera->isOrthographic = true;
        overlayCamera->farPlane = overlayDistance * 2;
        overlayCamera->layers = 1u << Layers::Interface;
        overlayCamera->background = Camera::Background::Depth;
    }
}

const std::vector<Canvas*>& Canvas::Shown() {
    return *shownCanvases;
}

void Canvas::OnShow() {
    shownCanvases->push_back(this);
    OnLateFrame();
}

void Canvas::OnHide() {
    std::erase(*shownCanvases, this);
}

void Canvas::OnLateFrame() {
    if (parentCanvas) return;
    FitToView();
    LayOut(*object().Find<Rectangle>());
}

Camera* Canvas::viewer() const {
    const Canvas& top = root();
    if (top.kind == Kind::World && !top.camera) return Camera::Main();
    // A canvas of kind Camera without a camera has no viewer; FitToView then leaves its size as it
    // is.
    return (top.kind == Kind::Overlay ? top.overlayCamera : top.camera).get();
}

const Canvas& Canvas::root() const {
    return parentCanvas ? parentCanvas->root() : *this;
}

void Canvas::FitToView() {
    if (kind == Kind::World) return;
    const Camera* view = viewer();
    if (!view) return;
    const Vector2 screen(Screen::width(), Screen::height());
    const Rect safe = Screen::safeArea();
    const Vector4 hidden = glm::max(
        Vector4(safe.left(), safe.bottom(), screen.x - safe.right(), screen.y - safe.top()), Vector4(0));
    const Vector2 pixels(view->pixelWidth(), view->pixelHeight());
    const Vector2 fit = (pixels - Vector2(hidden.x + hidden.z, hidden.y + hidden.w)) / leastSize;
    // The smaller ratio keeps 1280 x 720 units free in both directions. With 2400 x 1080 pixels,
    // 100 of them hidden at the left, the ratios are about 1.8 and 1.5: a unit takes 1.5 pixels
    // and the canvas has 1600 x 720 units. The lower bound keeps the divisions below valid when a
    // view has no room.
    pixelsPerUnit = std::max(std::min(fit.x, fit.y), 0.01f);
    marginsOfScreen = glm::round(hidden / pixelsPerUnit);

    Rectangle& rectangle = *object().Find<Rectangle>();
    rectangle.SetSize(pixels / pixelsPerUnit);
    if (kind == Kind::Overlay) {
        overlayCamera->orthographicSize = rectangle.size().y / 2;
        overlayCamera->depth = overlayDepth + depth;
        overlayCamera->blur = blurBehind;
        overlayCamera->isInterfaceAlone = isAlone;
        return;
    }
    const Vector3 low = view->ScreenToWorld({0, 0, distance});
    const Vector3 high = view->ScreenToWorld({0, pixels.y, distance});
    Transform& place = object().transform;
    place.SetRotation(view->object().transform.rotation());
    place.SetPosition(view->ScreenToWorld({pixels / 2.f, distance}));
    // The height of the view at this distance is shared out among the canvas units: 9 metres over
    // 720 units make a scale of 0.0125.
    place.SetLocalScale(Vector3(glm::length(high - low) / rectangle.size().y));
}

Bounds Canvas::bounds() const {
    Bounds box;
    for (const Vector3& corner : root().object().Find<Rectangle>()->worldCorners()) box.Enclose(corner);
    return box;
}

void Canvas::Collect(const Camera&, std::vector<DrawCall>& calls) {
    MeshData& data = mesh.Edit();
    data.positions.clear();
    data.normals.clear();
    data.colours.clear();
    data.uvs.clear();
    data.weights.clear();
    for (auto& part : data.parts) part.clear();
    brush.mesh = &data;
    brush.batchCount = 0;
    brush.clip = {everything, {0, 0}};
    const glm::mat4& place = object().transform.matrix();
    fromWorld = glm::inverse(place);
    DrawBelow(object());

    for (size_t i = 0; i < brush.batchCount; ++i) {
        // Materials are kept for later frames. The draw calls point to them, and unique_ptr keeps
        // their addresses when the list grows.
        if (i == batchMaterials.size()) batchMaterials.push_back(std::make_unique<Material>("Interface"));
        const Brush::Batch& batch = brush.batches[i];
        const Rect& area = batch.clip.area;
        Material& material = *batchMaterials[i];
        material.SetTexture("_MainTex", batch.picture);
        material.SetVector("_Clip", {area.left(), area.bottom(), area.right(), area.top()});
        material.SetVector("_ClipFade", {batch.clip.fade, 0, 0});
        calls.push_back({&mesh, i, &material, place});
    }
}

void Canvas::DrawAsWell(SceneObject& other) {
    // The graphic that calls this may go on drawing with its own axes, which DrawBelow overwrites
    // and does not put back.
    const auto place = std::tuple(brush.origin, brush.axisX, brush.axisY);
    DrawBelow(other);
    std::tie(brush.origin, brush.axisX, brush.axisY) = place;
}

void Canvas::DrawBelow(SceneObject& part) {
    // Components change these four in place. Putting them back at the end confines a change to
    // this object and those below it.
    const float opacity = brush.opacity;
    const Colour inkColour = brush.inkColour;
    const Vector2 shift = brush.shift;
    const Brush::Clip clip = brush.clip;

    const glm::mat4 toCanvas = fromWorld * part.transform.matrix();
    brush.axisX = Vector3(toCanvas[0]);
    brush.axisY = Vector3(toCanvas[1]);
    brush.origin = Vector3(toCanvas[3]) + Vector3(shift, 0);
    // An object's own components come before its children, since each child writes its own origin
    // and axes into the brush.
    for (const auto& component : part.components())
        if (auto* drawn = dynamic_cast<CanvasPart*>(component.get()); drawn && drawn->isEnabled())
            drawn->Draw(brush);
    Service<Chooser>().Draw(part, brush);
    // A child with a canvas is left out together with all below it, because that canvas collects
    // them itself.
    for (const auto& child : part.children())
        if (child->isActiveItself() && !child->Find<Canvas>()) DrawBelow(*child);

    brush.opacity = opacity;
    brush.inkColour = inkColour;
    brush.shift = shift;
    brush.clip = clip;
}

}  // namespace Engine
