/*
 * Draws what cameras see into pictures off screen, which are then read back, put into textures or
 * copied to the window. `Tools::Draw` finds a Picture of the right size, goes through the cameras
 * in order and leaves the result in `smooth`. For each camera, SightOf collects calls and shadow
 * casters, the shadow maps are brought up to date, and the sorted calls are drawn into `edged`.
 * Members such as `picture`, `canvas` and `fogRamp` hold the state of the drawing under way, so
 * the order of these steps matters.
 */
#include "engine/draw/Painter.h"

#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/data/Resources.h"
#include "engine/data/Service.h"
#include "engine/draw/Atmosphere.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Light.h"
#include "engine/draw/QualityChooser.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/ShadowMaps.h"
#include "engine/draw/ViewVolume.h"
#include "engine/draw/Window.h"
#include "engine/draw/gpu/GpuMesh.h"
#include "engine/draw/gpu/GpuProgram.h"
#include "engine/draw/gpu/GpuTarget.h"
#include "engine/draw/gpu/GpuTexture.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <list>
#include <optional>
#include <span>
#include <tuple>

#include <glm/gtc/matrix_transform.hpp>

namespace Engine {
namespace {

constexpr float nearShadowShare = 0.15f;  // of the shadow distance, that the first map covers

// Something that a camera sees, with all that decides when it is drawn.
struct SeenCall {
    DrawCall call;
    int sortingLayer, drawingOrder;
    float distance;  ///< of its middle
    float nearest;   ///< and of the nearest it can have

    // Queue, layer and order come first, then distance. Opaque things go from near to far, so that
    // the depth test can skip what they hide; others from far to near, as blending needs what lies
    // behind. Of distances 2 and 5, an opaque 2 comes first, but a see-through 5, since -5 < -2.
    bool operator<(const SeenCall& other) const {
        const auto key = [](const SeenCall& seen) {
            const bool isOpaque = seen.call.material->shader().blend == Shader::Blend::None;
            return std::tuple(seen.call.material->renderQueue, seen.sortingLayer, seen.drawingOrder,
                              isOpaque ? seen.distance : -seen.distance);
        };
        return key(*this) < key(other);
    }
};

// Shadows have no colours, so parts of a thing whose shapes come from one shader are drawn at once.
void AddCaster(std::vector<ShadowMaps::Caster>& casters, const ShadowMaps::Caster& added) {
    // Looks at the last caster alone, which is enough because the calls of a renderer arrive in a
    // row.
    if (!casters.empty() && casters.back().renderer == added.renderer) {
        DrawCall& last = casters.back().call;
        // The added part must follow directly on those joined so far: if part 1 is see-through and
        // left out, part 2 starts a new caster.
        if (last.mesh == added.call.mesh && last.part + last.partCount == added.call.part &&
            &last.material->shader() == &added.call.material->shader()) {
            // The call keeps the material of its first part. That does no harm, as the shadow pass
            // sets no material properties.
            ++last.partCount;
            return;
        }
    }
    casters.push_back(added);
}

// The first active component on a layer that the camera sees, or null. A camera with a root looks
// below it first and in the scenes only if nothing is there, so that a small stage can bring its
// own light or use the common one.
template <class T>
const T* FindSeen(const Camera& camera) {
    const T* found = nullptr;
    const auto look = [&](const T& component) {
        if (!found && component.isActive() && camera.Sees(component.object().layer)) found = &component;
    };
    if (camera.root) camera.root->ForEach<T>(look);
    if (!found) ForEachInScenes<T>(look);
    return found;
}

// Light adds up in linear colours, so the conversion comes before the strength. The strength is
// also kept in w.
Vector4 Strengthen(const Colour& colour, float strength) {
    const Colour linear = colour.ToLinear();
    return {linear.r * strength, linear.g * strength, linear.b * strength, strength};
}

// What the shaders know of a camera and its surroundings, but for shadows.
FrameValues Describe(const Camera& camera, int width, int height, const Atmosphere& air, const Light* sun) {
    const Transform& place = camera.object().transform;
    const Vector2 size(width, height);
    // Zeroes remain where no sun is found: no sunlight, no reach of shadows.
    FrameValues values{};
    values.toClip = camera.ProjectionMatrix(size.x / size.y) * camera.viewMatrix();
    values.fromClip = glm::inverse(values.toClip);
    values.eye = Vector4(place.position(), camera.isOrthographic);
    values.gaze = Vector4(place.forward(), air.clearWay);
    // The second half holds the size of a pixel: for 200 by 100 it is 0.005 and 0.01.
    values.pictureSize = Vector4(size, 1.0f / size);
    values.skyLight = Strengthen(air.skyLight, air.softStrength);
    values.groundLight = Strengthen(air.groundLight, air.softStrength);
    values.horizon = Strengthen(air.horizon, 1);
    values.middle = Strengthen(air.middle, 1);
    values.zenith = Strengthen(air.zenith, 1);
    // Replaces the 1 that `Strengthen` has left in w.
    values.zenith.w = air.sunGlow;
    values.toSun = {0, 1, 0, 0};
    if (sun) {
        // Light shines along `forward`, so the way to the sun is its opposite. The w doubles as a
        // switch: at 0, `SightOf` gathers no casters and `UpdateShadows` draws none.
        values.toSun = Vector4(-sun->object().transform.forward(), sun->shadowStrength);
        values.sunLight = Strengthen(sun->colour, sun->strength);
        // A shadow distance of 100 gives reaches of 15 and 100.
        values.shadowReach = {sun->shadowDistance * nearShadowShare, sun->shadowDistance, 0, 0};
    }
    return values;
}

// What a camera has to draw.
struct Sight {
    std::vector<SeenCall> calls;
    std::vector<ShadowMaps::Caster> casters;
    // Keeps its huge starting value if nothing seen lies within the shadow distance.
    float lowest = std::numeric_limits<float>::max();  ///< of what shadows can fall on
};

// Fills both lists in one walk over the renderers. Something outside the view still matters if its
// shadow may fall into it.
Sight SightOf(const Camera& camera, const FrameValues& values) {
    const Vector3 eye(values.eye), gaze(values.gaze);
    const ViewVolume view(values.toClip);
    Sight sight;
    // One list for all renderers, emptied for each, which saves making a new one every time.
    std::vector<DrawCall> calls;
    const auto add = [&](Renderer& renderer) {
        if (!renderer.isActive() || !camera.Sees(renderer.object().layer)) return;
        const Bounds box = renderer.bounds();
        if (box.isEmpty()) return;
        // With `isSeen` off a renderer can still cast a shadow.
        const bool isSeen = renderer.isSeen && view.Meets(box);
        const bool castsShadow = renderer.castsShadow && values.toSun.w > 0;
        if (!isSeen && !castsShadow) return;
        calls.clear();
        renderer.Collect(camera, calls);
        // Measured along the gaze and not straight from the eye, so that things side by side are
        // equally far.
        const float distance = glm::dot(box.centre() - eye, gaze);
        // Takes off half of the box's extent along the gaze. A box of size (2, 4, 6) with its
        // middle at 10 along z is nearest at 10 - 3 = 7.
        const float nearest = distance - glm::dot(box.size(), glm::abs(gaze)) / 2;
        if (isSeen && nearest < values.shadowReach[1]) sight.lowest = std::min(sight.lowest, box.min.y);
        for (const DrawCall& call : calls) {
            if (isSeen)
                sight.calls.push_back(
                    {call, renderer.sortingLayer, renderer.drawingOrder, distance, nearest});
            // Only shapes that hide what is behind them cast shadows here; see-through parts of
            // the same renderer are left out.
            if (castsShadow && call.material->shader().blend == Shader::Blend::None)
                AddCaster(sight.casters, {&renderer, call, box});
        }
    };
    if (camera.root)
        camera.root->ForEach<Renderer>(add);
    else
        ForEachInScenes<Renderer>(add);
    return sight;
}

}  // namespace

struct Painter::Tools {
    // A texture that passes draw into.
    struct Canvas {
        // At least one pixel each way, because Picture divides its size: a width of 6 divided by 8
        // gives 0.
        Canvas(int width, int height)
            : colours(std::max(width, 1), std::max(height, 1), GpuTexture::Format::Colour),
              target(colours, std::max(width, 1), std::max(height, 1)) {}

        // Declared before `target`, which is built on it.
        GpuTexture colours;
        GpuTarget target;
    };

    // What pictures of one size need.
    struct Picture {
        // A picture of 1280 by 720 blurs at 320 by 180 and glows at 160 by 90. Soft pictures need
        // no more detail, and small ones are quicker to blur.
        Picture(int width, int height, int samples)
            : edged(width, height, samples),
              smooth(width, height),
              blur{{width / 4, height / 4}, {width / 4, height / 4}},
              glow{{width / 8, height / 8}, {width / 8, height / 8}} {}

        GpuTarget edged;  ///< drawn into first, with several samples for each pixel
        Canvas smooth;    ///< the same with smooth edges
        Canvas blur[2], glow[2];
        uint64_t lastFrame = 0;  ///< that used it; it goes when the next one does not
    };

    // All that lies behind a camera which has blurred it altogether. It is drawn once and then kept.
    struct Still {
        // Copies the soft picture, because the canvas it comes from is used again for later blurs
        // of that size.
        Still(const Camera& itsCamera, const GpuTarget& whole, const GpuTarget& soft)
            : camera(itsCamera), width(whole.width), height(whole.height), picture(soft.width, soft.height) {
            soft.CopyTo(picture.target);
        }

        // Becomes empty when the camera is gone, upon which `DrawScreen` drops the still.
        Ref<const Camera> camera;
        int width, height;  ///< of the whole screen
        Canvas picture;
    };

    Tools() {
        // The square from -1 to 1 fits inside: the long side runs from (-1, 3) to (3, -1) and just
        // touches its corner (1, 1). What sticks out is clipped, and unlike two triangles it
        // leaves no seam across the picture.
        everything.Edit().positions = {{-1, -1, 1}, {-1, 3, 1}, {3, -1, 1}};
        everything.Edit().parts = {{0, 1, 2}};
    }

    void Draw(std::span<const Camera* const> cameras, int width, int height, const Colour& behind,
              const GpuTexture* below = nullptr);
    void DrawTexture(const Camera& camera);
    void DrawMipmaps(const GpuTexture& card, glm::ivec2 size);
    void DrawScreen(int width, int height);
    void Draw(const Camera& camera);
    void UpdateShadows(const Camera& camera, const Sight& sight, FrameValues& values);
    // With `smallest` above 0 a coarse form of the mesh is drawn, as the shadow maps ask for.
    void Draw(const DrawCall& call, GpuProgram::Pass pass, float smallest = 0);
    void AddBlur(const Camera& camera);
    const Still* FindStill(const Camera& camera) const;
    void AddLensEffects();
    void Blur(const GpuTexture& source, const Canvas (&canvases)[2], float spread);
    void DrawPass(const Shader& shader, const GpuTexture& source, const Vector4& value,
                  const GpuTexture* glow = nullptr);

    GpuValues frameValues{GpuValues::Kind::Frame};
    GpuValues boneValues{GpuValues::Kind::Bones};
    Effort effort;
    Quality quality = QualityChooser::steps.front();  ///< of the picture that is being drawn
    std::optional<ShadowMaps> shadows;
    // A list keeps its entries in place, so `picture` and pointers to canvases survive when others
    // are added or dropped.
    std::list<Picture> pictures;
    std::list<Still> stills;
    // Stays set after drawing, for the callers that read or copy the result.
    Picture* picture = nullptr;         ///< that is being drawn
    const GpuTarget* canvas = nullptr;  ///< where that is done

    Mesh everything;  ///< one triangle that covers the whole picture
    Material sky{"Sky"};
    std::shared_ptr<Shader> bright = Resources::Load<Shader>("Bright");
    std::shared_ptr<Shader> blur = Resources::Load<Shader>("Blur");
    std::shared_ptr<Shader> lens = Resources::Load<Shader>("Lens");
    std::shared_ptr<Shader> veil = Resources::Load<Shader>("Veil");
    std::shared_ptr<Shader> cutOut = Resources::Load<Shader>("CutOut");
    Atmosphere defaultAtmosphere;
    // Larger than a pixel, so that drivers treat them as any other texture: see GpuUse.
    Texture white{Image(2, 2, {255, 255, 255, 255})};
    Texture clearAir{Image(2, 2, {0, 0, 0, 0})};

    // Of the camera that is being drawn.
    const Texture* fogRamp = nullptr;
    // Stands in for the farthest fog distance that a material does not set itself.
    float fogDistance = 1;
};

Painter::Painter() {
    // Comes before the tools, which make things on the graphics card as they are built.
    Window::Connect();
    tools = std::make_unique<Tools>();
}

// Defined here, where Tools is a complete type that can be deleted.
Painter::~Painter() = default;

Image Painter::Paint(const Camera& camera, int width, int height) {
    const Camera* const alone = &camera;
    tools->Draw({&alone, 1}, width, height, Colour::transparent);
    // Colours are then divided by their opacity: red 64 at an alpha of 128 becomes 64 * 255 / 128
    // = 127. An alpha of 0 is skipped, as it would divide by zero, and 255 needs no change.
    Image image = tools->picture->smooth.target.Read();
    // Blending has weakened the colours of what one can see through.
    for (Image::Pixel& pixel : image.data())
        for (size_t channel = 0; channel < 3 && pixel[3] > 0 && pixel[3] < 255; ++channel)
            pixel[channel] = static_cast<uint8_t>(std::min(pixel[channel] * 255 / pixel[3], 255));
    return image;
}

Image Painter::PaintScreen(int width, int height) {
    tools->DrawScreen(width, height);
    // `DrawScreen` ends with a drawing at full size, so `picture` is the whole screen and not the
    // smaller one of the world.
    return tools->picture->smooth.target.Read();
}

// The one way of painting that follows the chosen quality. At times it also measures how long a
// picture takes and tells the QualityChooser, which learns from it.
void Painter::PaintWindow(int width, int height) {
    const Clock& clock = Application::Current().clock;
    QualityChooser& quality = Service<QualityChooser>();
    const bool isTimed = quality.WantsTime(clock.realTime());
    if (isTimed) GpuTarget::Finish();  // earlier pictures must not count
    const double start = clock.realTime();
    tools->quality = quality.current();
    tools->DrawScreen(width, height);
    // Back to the first step, which `Paint` and `PaintScreen` work with.
    tools->quality = QualityChooser::steps.front();
    if (isTimed) {
        // Drawing commands return before the card has carried them out, so without this wait the
        // time would miss most of the work.
        GpuTarget::Finish();
        quality.AddTime(start, clock.realTime() - start);
    }
    tools->picture->smooth.target.CopyToWindow(width, height);
}

const Painter::Effort& Painter::effort() const {
    return tools->effort;
}

// Draws textures first, then the screen in up to two pictures: the world, perhaps with fewer
// pixels, and over it the interface at full size.
void Painter::Tools::DrawScreen(int width, int height) {
    // Counts start again with each screen; `Paint` adds to them.
    effort = {};
    // These come first so that the cameras on the screen can show what is new in them.
    for (const Camera* camera : Camera::IntoTextures()) {
        DrawTexture(*camera);
        if (camera->drawsOnce) camera->object().RemoveNow();
    }
    std::vector<Camera*> cameras = Camera::OnScreen();
    // Canvases lie over the world and are always sharp.
    const auto overlay =
        std::ranges::find_if(cameras, [](const Camera* camera) { return camera->Sees(Layers::Interface); });
    // The search runs backwards and so finds the last such camera. What goes are the interface
    // cameras before it: of world, A, B and C with B alone, the world, B and C stay.
    const auto alone = std::ranges::find(cameras.rbegin(), cameras.rend(), true, &Camera::isInterfaceAlone);
    if (alone != cameras.rend()) cameras.erase(overlay, std::prev(alone.base()));
    // A still is of use only while its camera is there, active and wholly blurred, on a screen of
    // the same size.
    stills.remove_if([&](const Still& still) {
        return !still.camera || !still.camera->isActive() || still.camera->blur < 1 || still.width != width ||
               still.height != height;
    });
    // Starts at the topmost camera, as a still hides whatever the cameras before it would draw.
    // Drawing resumes with the camera of the still itself, on top of the kept picture. The test
    // `i-- > 0` lets the unsigned index run down to 0 without wrapping.
    for (size_t i = cameras.size(); i-- > 0;)
        if (const Still* still = FindStill(*cameras[i]))
            return Draw({cameras.begin() + static_cast<std::ptrdiff_t>(i), cameras.end()}, width, height,
                        Colour::black, &still->picture.colours);
    const GpuTexture* world = nullptr;
    // Worth a picture of its own only if the world has a camera. With a sharpness of 0.5, a screen
    // of 1920 by 1080 draws its world at 960 by 540.
    if (quality.sharpness < 1 && overlay != cameras.begin()) {
        const auto pixels = [this](int size) {
            return std::max(static_cast<int>(static_cast<float>(size) * quality.sharpness), 1);
        };
        Draw({cameras.begin(), overlay}, pixels(width), pixels(height), Colour::black);
        // Stays valid through the next `Draw`, which drops only pictures that have not been used
        // since the frame before.
        world = &picture->smooth.colours;
    }
    Draw({world ? overlay : cameras.begin(), cameras.end()}, width, height, Colour::black, world);
}

void Painter::Tools::DrawTexture(const Camera& camera) {
    const Texture& texture = *camera.target;
    const int width = texture.image().width(), height = texture.image().height();
    const GpuTexture& card = GpuTexture::CanvasOf(texture);
    const GpuTarget target(card, width, height);
    const Camera* const alone = &camera;
    // Draws into a Picture of the same size, not into the texture, and leaves other targets in
    // use. Hence `target.Use` has to follow it.
    Draw({&alone, 1}, width, height, Colour::transparent);
    target.Use();
    DrawPass(*cutOut, picture->smooth.colours, {});
    if (texture.hasMipmaps) DrawMipmaps(card, {width, height});
}

// Some drivers take half a second to make them by themselves, and compile shaders of their own for copies of
// another size.
void Painter::Tools::DrawMipmaps(const GpuTexture& card, glm::ivec2 size) {
    // Makes each level from the one before, down to a single pixel: 8 by 2 gives 4 by 1, 2 by 1
    // and 1 by 1. The canvases stay in a list, so that `larger` still holds when the next one is
    // added.
    std::list<Canvas> smaller;
    for (int level = 1; size != glm::ivec2(1); ++level) {
        const GpuTexture& larger = smaller.empty() ? picture->smooth.colours : smaller.back().colours;
        size = glm::max(size / 2, 1);
        smaller.emplace_back(size.x, size.y).target.Use();
        DrawPass(*blur, larger, {});  // without a way between its samples, it mixes four pixels
        // The same texture again, but this target writes to one of its smaller levels.
        const GpuTarget copy(card, size.x, size.y, level);
        copy.Use();
        DrawPass(*cutOut, smaller.back().colours, {});
    }
}

// Draws cameras over each other into one picture of the given size, on a plain colour or on a
// picture `below`.
void Painter::Tools::Draw(std::span<const Camera* const> cameras, int width, int height, const Colour& behind,
                          const GpuTexture* below) {
    const auto frame = Application::Current().clock.frame;
    // In frame 10, pictures last used in frame 9 stay and those of frame 8 go. Sizes in steady use
    // thus keep their memory on the card, and a resized window does not pile up old ones.
    pictures.remove_if([&](const Picture& kept) { return kept.lastFrame + 1 < frame; });
    const auto found = std::ranges::find_if(pictures, [&](const Picture& kept) {
        return kept.edged.width == width && kept.edged.height == height &&
               kept.edged.samples == quality.samples;
    });
    picture = found != pictures.end() ? &*found : &pictures.emplace_back(width, height, quality.samples);
    picture->lastFrame = frame;
    canvas = &picture->edged;
    canvas->Use();
    GpuTarget::Clear(behind);
    if (below) DrawPass(*veil, *below, Vector4(1));
    for (const Camera* camera : cameras) Draw(*camera);
    // Joins the samples of each pixel into one. What callers read is this copy, not `edged`.
    picture->edged.CopyTo(picture->smooth.target);
}

// Draws one camera into its share of the canvas, over what the earlier ones have left there.
void Painter::Tools::Draw(const Camera& camera) {
    const auto pixels = [](float share, int size) {
        return static_cast<int>(std::lround(share * static_cast<float>(size)));
    };
    const int left = pixels(camera.viewport.x, canvas->width);
    const int bottom = pixels(camera.viewport.y, canvas->height);
    const int width = pixels(camera.viewport.width, canvas->width);
    const int height = pixels(camera.viewport.height, canvas->height);
    // Nothing would show, and a height of 0 would spoil the ratio of the sides in `Describe`.
    if (width < 1 || height < 1) return;

    const Atmosphere* found = FindSeen<Atmosphere>(camera);
    const Atmosphere& atmosphere = found ? *found : defaultAtmosphere;
    // Points into the atmosphere of this camera; the calls below read it for materials without a
    // ramp of their own.
    fogRamp = atmosphere.fogRamp() ? atmosphere.fogRamp().get() : &clearAir;
    fogDistance = atmosphere.fog().empty() ? 1 : atmosphere.fog().back().distance;

    FrameValues values = Describe(camera, width, height, atmosphere, FindSeen<Light>(camera));
    Sight sight = SightOf(camera, values);
    // The sky joins the sorting like any other call, with zero for layer, order and distance, so
    // the queue of its material decides when it is drawn.
    if (camera.background == Camera::Background::Sky)
        sight.calls.push_back({{&everything, 0, &sky, glm::mat4(1)}, 0, 0, 0, 0});
    // Stable, so that calls with equal keys keep the order in which they were collected and do not
    // swap from frame to frame.
    std::ranges::stable_sort(sight.calls, std::less());

    // Before the values are sent, as it may still change them: without casters it switches shadows
    // off.
    UpdateShadows(camera, sight, values);
    frameValues.Set(&values, sizeof values);
    // Blurs what earlier cameras have drawn, and so comes before anything of this one. If there is
    // a still, the blurred picture is already in place.
    if (camera.blur > 0 && !FindStill(camera)) AddBlur(camera);
    shadows->Bind();
    // Needed again because shadows and blur draw into targets of their own. It also limits drawing
    // to the viewport.
    canvas->Use(left, bottom, width, height);
    if (camera.background == Camera::Background::Colour) GpuTarget::Clear(camera.backgroundColour);
    // Earlier cameras must not hide things of this one by their depth. With no background, their
    // depth stays and both share one space.
    if (camera.background != Camera::Background::None) GpuTarget::ClearDepth();
    // Things whose nearest point lies beyond this get the pass for far ones. Without perspective
    // nothing shrinks with distance, so there the limit is out of reach.
    const float farAway = camera.isOrthographic ? std::numeric_limits<float>::max() : quality.fineLightEnd;
    for (const SeenCall& seen : sight.calls)
        Draw(seen.call, seen.nearest < farAway ? GpuProgram::Pass::Picture : GpuProgram::Pass::FarPicture);
    // Works on the picture so far, including what cameras before this one have drawn.
    if (camera.hasLensEffects) AddLensEffects();
}

void Painter::Tools::UpdateShadows(const Camera& camera, const Sight& sight, FrameValues& values) {
    if (sight.casters.empty()) values.toSun.w = 0;
    // Stands before the return below, since `Draw` binds the maps even if there are no shadows.
    // Another quality may want another size, for which they are made anew.
    if (!shadows || shadows->size != quality.shadowMapSize) shadows.emplace(quality.shadowMapSize);
    if (values.toSun.w <= 0) return;
    // The maps decide what is drawn into which of them and call back for each; the drawing itself
    // stays here.
    shadows->Update(
        camera, sight.casters, sight.lowest, values,
        [this](const DrawCall& call, float smallest) { Draw(call, GpuProgram::Pass::Shadow, smallest); });
}

// Draws one call: first the program with place and bones, then the material's values, then the
// mesh. Programs are shared between calls, so a property must be set each time, even to its
// default, or the value of the call before would remain.
void Painter::Tools::Draw(const DrawCall& call, GpuProgram::Pass pass, float smallest) {
    const Shader& shader = call.material->shader();
    const GpuProgram& program = GpuProgram::Of(shader, pass);
    program.Use();
    program.SetPlace(call.place);
    program.SetFigure(call.bones);
    if (call.bones) {
        // The block on the card has a fixed size, so bones beyond `mostBones` are left out.
        std::array<glm::mat4, GpuValues::mostBones> all;
        std::copy_n(call.bones->begin(), std::min(call.bones->size(), all.size()), all.begin());
        boneValues.Set(&all, sizeof all);
    }
    // The shadow map keeps this unit; `++unit` gives the first texture the one after it.
    int unit = GpuProgram::shadowMapUnit;
    const int count = pass == GpuProgram::Pass::Shadow ? 0 : static_cast<int>(shader.properties.size());
    for (int i = 0; i < count; ++i) {
        const Shader::Property& property = shader.properties[static_cast<size_t>(i)];
        // Values lie in the order of the shader's properties, so one index serves both.
        const Material::Value& value = call.material->values[static_cast<size_t>(i)];
        if (property.kind == Shader::Property::Kind::Texture) {
            // A missing fog ramp comes from the camera's atmosphere, any other missing texture is
            // white. Something is bound in either case, as the unit may still hold a texture of
            // the last call.
            const Texture& standIn = property.name == "_FogRamp" ? *fogRamp : white;
            GpuTexture::Of(value.texture ? *value.texture : standIn).Bind(++unit);
            program.SetProperty(i, unit);
        } else if (value.isSet) {
            const Vector4& v = value.vector;
            // Only values marked as colours are converted; for other numbers that would change
            // their meaning.
            program.SetProperty(i, value.isColour ? Colour{v.x, v.y, v.z, v.w}.ToLinear().ToVector() : v);
        } else {
            program.SetProperty(
                i, property.name == "_FogDist_Max" ? Vector4(fogDistance) : property.defaultValue);
        }
    }
    ++effort.drawCalls;
    const GpuMesh& mesh = GpuMesh::Of(*call.mesh);
    effort.triangles += smallest > 0 ? mesh.DrawCoarse(*call.mesh, call.part, call.partCount, smallest)
                                     : mesh.Draw(call.part, call.partCount);
}

// Compares addresses, so a still belongs to one very camera. Null if it has none.
const Painter::Tools::Still* Painter::Tools::FindStill(const Camera& camera) const {
    const auto found =
        std::ranges::find(stills, &camera, [](const Still& still) { return still.camera.get(); });
    return found == stills.end() ? nullptr : &*found;
}

// Lays a soft copy of the picture so far over the sharp one, the more opaque the higher `blur` is.
void Painter::Tools::AddBlur(const Camera& camera) {
    // `edged` cannot be read while it is drawn into, and its samples have to be joined first. The
    // blur below spreads by 1 at a height of 720 and by 2 at 1440.
    picture->edged.CopyTo(picture->smooth.target);
    // The same softness on screens of all sizes.
    Blur(picture->smooth.colours, picture->blur, static_cast<float>(picture->edged.height) / 720);
    picture->edged.Use();
    DrawPass(*veil, picture->blur[1].colours, Vector4(camera.blur));
    // At exactly 1 nothing sharp shows through, so the soft picture can replace all that lies
    // behind from now on.
    if (camera.blur == 1) stills.emplace_back(camera, picture->edged, picture->blur[1].target);
}

void Painter::Tools::AddLensEffects() {
    picture->edged.CopyTo(picture->smooth.target);
    // Bright spots go into the second canvas because `Blur` writes to the first one first, and a
    // canvas must not be read while it is written.
    picture->glow[1].target.Use();
    DrawPass(*bright, picture->smooth.colours, {});
    Blur(picture->glow[1].colours, picture->glow, 1);
    picture->edged.Use();
    // Puts the sharp picture and the glow together, over the whole of `edged`.
    DrawPass(*lens, picture->smooth.colours, {}, &picture->glow[1].colours);
}

// Leaves the soft picture in the second canvas, from which it may also come.
void Painter::Tools::Blur(const GpuTexture& source, const Canvas (&canvases)[2], float spread) {
    // Blurs across and then upwards, which gives the same softness as a square of samples with far
    // fewer of them. The way between samples is a share of the picture: a spread of 1 on a width
    // of 320 is 1/320, one pixel.
    const GpuTarget& size = canvases[0].target;
    size.Use();
    DrawPass(*blur, source, {spread / static_cast<float>(size.width), 0, 0, 0});
    canvases[1].target.Use();
    DrawPass(*blur, canvases[0].colours, {0, spread / static_cast<float>(size.height), 0, 0});
}

// Fills the target in use with what a shader makes of a picture. Callers choose the target
// beforehand, and it must not be the one that `source` belongs to.
void Painter::Tools::DrawPass(const Shader& shader, const GpuTexture& source, const Vector4& value,
                              const GpuTexture* glow) {
    const GpuProgram& program = GpuProgram::Of(shader, GpuProgram::Pass::Picture);
    program.Use();
    source.Bind(1);
    program.SetProperty(shader.Find("_MainTex"), 1);
    program.SetProperty(shader.Find("_Value"), value);
    if (glow) glow->Bind(2);
    program.SetProperty(shader.Find("_GlowTex"), 2);
    // Goes straight to the mesh, as these shaders have no material, and counts as a draw call but
    // adds no triangles.
    GpuMesh::Of(everything).Draw(0);
    ++effort.drawCalls;
}

}  // namespace Engine
