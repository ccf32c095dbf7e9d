/*
 * Draws small scenes through the real painter and reads single pixels back. The fixture owns an
 * Application and an orthographic camera; Place puts a coloured square before it, and TakePicture
 * or Screen::Capture returns the image. TakePicture draws one camera at a chosen size, whereas
 * Capture gives the whole screen of 1280 by 720 with all its cameras. Most tests change the scene
 * and take another picture, so they also prove that nothing outdated is kept on the way to the
 * screen.
 */
#include "engine/core/Application.h"
#include "engine/core/Files.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Service.h"
#include "engine/draw/Atmosphere.h"
#include "engine/draw/Camera.h"
#include "engine/draw/DebugLines.h"
#include "engine/draw/Light.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Screen.h"
#include "engine/draw/gpu/GpuProgram.h"
#include "engine/math/Quaternion.h"

#include <glm/gtc/matrix_transform.hpp>
#include <gtest/gtest.h>

using namespace Engine;

namespace {

const Colour red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1};

// Looks from z = -10 at an area from -4 to 4 that holds flat squares of plain colours.
class PictureTest : public testing::Test {
protected:
    PictureTest() {
        camera.isOrthographic = true;
        camera.orthographicSize = 4;
        camera.background = Camera::Background::Colour;
        camera.object().transform.SetLocalPosition({0, 0, -10});
    }

    // Makes a square facing the camera, with a mesh and a material of its own, so that a test can
    // change one without touching the others. The scene owns it; the reference holds until the
    // object is removed.
    MeshRenderer& Place(const Colour& colour, const Vector3& centre, float size = 2) {
        MeshData data;
        // The corners are numbered left bottom 0, left top 1, right bottom 2, right top 3. Tests
        // that turn the triangles round or count colours rely on these four.
        for (const float x : {-0.5f, 0.5f})
            for (const float y : {-0.5f, 0.5f}) {
                data.positions.emplace_back(x * size, y * size, 0);
                data.uvs.emplace_back(x + 0.5f, y + 0.5f);
            }
        data.parts = {{0, 1, 2, 2, 1, 3}};  // clockwise as the camera sees it
        SceneObject& square = SceneObject::Create("Square");
        square.transform.SetLocalPosition(centre);
        MeshRenderer& renderer = square.Add<MeshRenderer>();
        renderer.mesh = std::make_shared<Mesh>(data);
        renderer.materials = {std::make_shared<Material>("Plain")};
        renderer.materials.front()->SetColour("_Color", colour);
        return renderer;
    }

    // The colour at a place of the area, which is 10 pixels for each metre.
    static std::string At(const Image& image, float x, float y) {
        const auto& pixel = image.At(static_cast<int>((x + 4) * 10), static_cast<int>((y + 4) * 10));
        // Accepts a small difference, less than 12 over all three channels together. A colour
        // without a name comes back as its numbers, which a failed check then prints.
        const auto name = [&](int r, int g, int b) {
            return std::abs(pixel[0] - r) + std::abs(pixel[1] - g) + std::abs(pixel[2] - b) < 12;
        };
        return name(255, 0, 0)   ? "red"
               : name(0, 255, 0) ? "green"
               : name(0, 0, 255) ? "blue"
               : name(0, 0, 0)   ? "black"
                                 : std::to_string(pixel[0]) + " " + std::to_string(pixel[1]) + " " +
                                     std::to_string(pixel[2]);
    }

    Application application;
    // Declared after application, as it needs one to be made in; the constructor's body can then
    // use both.
    Camera& camera = SceneObject::Create("Camera").Add<Camera>();
};

}  // namespace

TEST_F(PictureTest, ShowsUpAboveDownAndRightRightOfLeft) {
    Place(red, {2, 2, 0});
    Place(green, {-2, 2, 0});
    Place(blue, {-2, -2, 0});
    const Image image = camera.TakePicture(80, 80);
    EXPECT_EQ(At(image, 2, 2), "red");
    EXPECT_EQ(At(image, -2, 2), "green");
    EXPECT_EQ(At(image, -2, -2), "blue");
    EXPECT_EQ(At(image, 2, -2), "black");
}

TEST_F(PictureTest, HidesWhatIsFartherAway) {
    for (const float side : {-2.0f, 2.0f}) {
        MeshRenderer& solid = Place(blue, {side, 0, 0});
        solid.materials = {std::make_shared<Material>("Surface")};
        // At -2 the red square lies nearer to the camera than the blue one, at 2 it lies behind.
        // It is made later both times, so only depth can hide it.
        Place(red, {side, 0, side});
    }
    const Image image = camera.TakePicture(80, 80);
    EXPECT_EQ(At(image, -2, 0), "red");
    // Surface is shaded by light, so the test asks only that red is hidden and not for a pure
    // blue.
    EXPECT_NE(At(image, 2, 0), "red");
}

TEST_F(PictureTest, DrawsByQueueThenLayerThenOrder) {
    struct Case {
        int queue, layer, order;
        const char* seen;
    };
    // Against a square in queue 3000, layer 1, order 1 that was made later.
    for (const Case& c : {Case{3001, 0, 0, "red"}, Case{2999, 9, 9, "green"}, Case{3000, 2, 0, "red"},
                          Case{3000, 0, 2, "green"}, Case{3000, 1, 2, "red"}, Case{3000, 1, 0, "green"}}) {
        MeshRenderer& first = Place(red, {0, 0, 0});
        first.materials.front()->renderQueue = c.queue;
        first.sortingLayer = c.layer;
        first.drawingOrder = c.order;
        MeshRenderer& second = Place(green, {0, 0, 0});
        second.sortingLayer = second.drawingOrder = 1;
        EXPECT_EQ(At(camera.TakePicture(80, 80), 0, 0), c.seen)
            << c.queue << " " << c.layer << " " << c.order;
        // Otherwise the squares of this case would cover those of the next.
        first.object().RemoveNow();
        second.object().RemoveNow();
    }
}

// A colour must reach the picture with the code it was given, whether from the material or from a
// texture: 0.5, 0.2 and 0.8 of 255 are 128, 51 and 204.
TEST_F(PictureTest, KeepsColourCodes) {
    Place({0.5f, 0.2f, 0.8f, 1}, {-2, 0, 0});
    MeshRenderer& textured = Place(Colour::white, {2, 0, 0});
    textured.materials.front()->SetTexture("_MainTex",
                                           std::make_shared<Texture>(Image(4, 4, {128, 51, 204, 255})));
    const Image image = camera.TakePicture(80, 80);
    for (const int x : {20, 60})
        for (size_t channel = 0; channel < 3; ++channel)
            EXPECT_NEAR(image.At(x, 40)[channel], (Image::Pixel{128, 51, 204, 255})[channel], 2) << x;
}

TEST_F(PictureTest, LightsTheFrontOfTrianglesAndThrowsShadows) {
    SceneObject& sun = SceneObject::Create("Sun");
    // The light shines the way the camera looks, straight onto the squares.
    sun.transform.SetLocalRotation(LookRotation({0, 0, 1}));
    sun.Add<Light>();
    for (const float side : {-2.0f, 2.0f}) {
        MeshRenderer& square = Place(Colour::white, {side, 0, 0});
        square.materials = {std::make_shared<Material>("Surface")};
        MeshData& data = square.OwnMesh().Edit();
        // Comes before the swap, so both squares have the same normals and only the order of the
        // corners tells front from back.
        data.RecalculateNormals();
        if (side > 0)
            std::swap(data.parts[0][1], data.parts[0][2]), std::swap(data.parts[0][4], data.parts[0][5]);
    }
    // Pixel 20 is the place -2 and pixel 60 the place 2, the middles of the two squares.
    const int lit = camera.TakePicture(80, 80).At(20, 40)[1];
    EXPECT_GT(lit, camera.TakePicture(80, 80).At(60, 40)[1] + 40);

    // The new square at z = -5 is now behind the camera. It can't be seen, but must still throw
    // its shadow onto the left square.
    camera.object().transform.SetLocalPosition({0, 0, -4});
    MeshRenderer& behindCamera = Place(Colour::white, {-2, 0, -5}, 1);
    behindCamera.materials = {std::make_shared<Material>("Surface")};
    const Image shaded = camera.TakePicture(80, 80);
    EXPECT_GT(lit, shaded.At(20, 40)[1] + 40);
    // The shadow covers pixels 15 to 25. Pixel 12 is beside it, yet still on the square, and keeps
    // its light.
    EXPECT_NEAR(lit, shaded.At(12, 40)[1], 8);
}

// Compares two journeys through the same scene, one with isStill off and one with it on. Shadows
// of still things may be kept from picture to picture, but the result must look the same.
TEST_F(PictureTest, KeepsTheShadowsOfStillThings) {
    SceneObject& sun = SceneObject::Create("Sun");
    sun.transform.SetLocalRotation(LookRotation({0.4f, -0.3f, 1}));
    sun.Add<Light>();
    const auto solid = std::make_shared<Material>("Surface");
    // A floor of 200 m, then a row of small squares one metre before it that throw shadows on it.
    std::vector<MeshRenderer*> things{&Place(Colour::white, {0, 0, 0}, 200)};
    for (float x = -2; x < 100; x += 3) things.push_back(&Place(Colour::white, {x, 0, -1}, 1));
    for (MeshRenderer* thing : things) thing->materials = {solid};
    // Stays out of things, so travel never changes its isStill.
    MeshRenderer& mover = Place(Colour::white, {0, 2, -1}, 1);
    mover.materials = {solid};

    // A journey on which one thing moves, another one leaves and comes back.
    const auto travel = [&](bool isStill) {
        std::vector<Image> seen;
        for (MeshRenderer* thing : things) thing->isStill = isStill;
        // Small steps, a long jump and a return, so that kept shadows are reused, left behind and
        // needed again.
        for (const float x : {0.0f, 0.3f, 4.0f, 5.0f, 60.0f, 58.0f, 3.0f}) {
            camera.object().transform.SetLocalPosition({x, x / 20, -10});
            // Keeps one metre beside the camera, so its moving shadow is in each picture.
            mover.object().transform.SetLocalPosition({x + 1, 2, -1});
            // things[3] is the square at x = 4, as the floor is things[0]. It is gone only at the
            // fourth stop, where the camera stands at 5 and would see it.
            things[3]->object().SetActive(seen.size() != 3);
            seen.push_back(camera.TakePicture(80, 80));
        }
        return seen;
    };
    // The plain journey runs first and is the measure for the other.
    const std::vector<Image> expected = travel(false), seen = travel(true);
    for (size_t i = 0; i < seen.size(); ++i)
        for (size_t pixel = 0; pixel < seen[i].data().size();
             ++pixel)  // their edges may lie elsewhere by a hair
            ASSERT_NEAR(seen[i].data()[pixel][1], expected[i].data()[pixel][1], 12) << i;
}

TEST_F(PictureTest, FindsPlacesOnTheScreen) {
    camera.isOrthographic = false;
    camera.object().transform.SetLocalPosition({3, 2, -8});
    camera.object().transform.SetLocalRotation(FromEulerAngles({10, -20, 5}));
    // A turned camera that fills only the middle half of the screen, so that a forgotten viewport
    // or rotation shifts the spot.
    camera.viewport = {0.25f, 0, 0.5f, 1};
    const Vector3 place(1, 2.5f, 4);
    Place(red, place, 0.4f);
    const Vector3 spot = camera.WorldToScreen(place);
    const Image image = Screen::Capture();
    EXPECT_EQ(image.width(), 1280);
    EXPECT_GT(image.At(static_cast<int>(spot.x), static_cast<int>(spot.y))[0], 200);
    // The z of spot carries the depth; without it the way back to the world would have no single
    // answer.
    EXPECT_LT(glm::length(camera.ScreenToWorld(spot) - place), 1e-3f);
    // A ray from the same spot, cut at the depth of the square, has to meet the same place.
    EXPECT_LT(glm::length(*camera.ScreenToRay(Vector2(spot)).AtDepth(place.z) - place), 1e-3f);
    camera.isOrthographic = true;
    EXPECT_LT(glm::length(camera.ScreenToWorld(camera.WorldToScreen(place)) - place), 1e-3f);
}

TEST_F(PictureTest, DropsLinesAfterTheirFrameOrStep) {
    // Takes a picture for each question, which by itself must not use up the lines.
    const auto seen = [&](float x) { return At(camera.TakePicture(80, 80), x, 0) != "black"; };
    DebugLines::Add({-2, -1, 0}, {-2, 1, 0}, red, DebugLines::Lasting::Frame, 4);
    DebugLines::Add({2, -1, 0}, {2, 1, 0}, red, DebugLines::Lasting::FixedStep, 4);
    EXPECT_TRUE(seen(-2));
    EXPECT_TRUE(seen(2));
    application.clock.timeScale = 0;  // no steps
    // A frame without a fixed step ends the first line only; the second waits for a step, which
    // the next frame brings.
    application.RunFrame();
    EXPECT_FALSE(seen(-2));
    EXPECT_TRUE(seen(2));
    application.clock.timeScale = 1;
    application.RunFrame();
    EXPECT_FALSE(seen(2));
}

TEST_F(PictureTest, SeesOnlyWhatIsBelowItsRoot) {
    SceneObject& canvas = SceneObject::Create("Canvas");
    MeshRenderer& panel = Place(red, {-2, 0, 0});
    panel.object().SetParent(&canvas);
    // Reaches the panel too, since it already hangs below the canvas. Without the SetParent before
    // it, the panel would stay in the world.
    canvas.SetLayer(Layers::Interface);
    Place(green, {2, 0, 0});
    const Image world = camera.TakePicture(80, 80);
    EXPECT_EQ(At(world, -2, 0), "black");
    EXPECT_EQ(At(world, 2, 0), "green");
    camera.root = canvas;
    // With all layers switched on, only root can keep the green square out.
    camera.layers = ~0u;
    const Image interface = camera.TakePicture(80, 80);
    EXPECT_EQ(At(interface, -2, 0), "red");
    EXPECT_EQ(At(interface, 2, 0), "black");
}

TEST_F(PictureTest, BlursOnlyWhatLiesBehind) {
    MeshRenderer& square = Place(red, {0, 0, 0});
    // A second camera that draws after the first because of its higher depth. It sees only the
    // interface layer and keeps the picture behind, which its blur softens.
    Camera& front = SceneObject::Create("Front").Add<Camera>();
    front.isOrthographic = true;
    front.orthographicSize = 4;
    front.background = Camera::Background::Depth;
    front.layers = 1u << Layers::Interface;
    front.depth = 1;
    front.object().transform.SetLocalPosition({0, 0, -10});
    MeshRenderer& panel = Place(green, {3, 0, 0});
    panel.object().layer = Layers::Interface;

    // How red it is beside the square's right edge, which stands at 1 m of 90 pixels each.
    const auto spill = [&](int pixels) { return Screen::Capture().At(640 + 90 + pixels, 360)[0]; };
    EXPECT_EQ(spill(4), 0);
    front.blur = 1;
    const int full = spill(4);
    EXPECT_GT(full, 40);
    // Blur reaches only so far: 60 pixels from the edge nothing arrives.
    EXPECT_EQ(spill(60), 0);
    front.blur = 0.5f;
    EXPECT_NEAR(spill(4), full / 2, 3);
    // The panel begins at 2 m, pixel 820, and this is pixel 822. Full green so near its edge shows
    // that the front camera's own things stay sharp.
    EXPECT_EQ(Screen::Capture().At(640 + 3 * 90 - 88, 360)[1], 255);

    front.blur = 1;
    EXPECT_NEAR(spill(4), full, 1);
    // The blurred picture is kept as long as blur stays the same, so the missing square is still
    // seen in it. A new value for blur makes it anew.
    square.object().SetActive(false);
    EXPECT_NEAR(spill(4), full, 1) << "nobody has drawn it anew";
    front.blur = 0.9f;
    EXPECT_EQ(spill(4), 0);
}

TEST_F(PictureTest, DrawsIntoTexturesWithoutBackground) {
    // A square of half opacity, seen by a camera of its own, whose picture lies on a square before white.
    MeshRenderer& icon = Place({0.8f, 0.4f, 0.2f, 0.5f}, {0, 0, 0}, 4);
    icon.object().layer = Layers::Interface;
    Camera& photographer = SceneObject::Create("Photographer").Add<Camera>();
    photographer.isOrthographic = true;
    photographer.orthographicSize = 4;
    photographer.layers = 1u << Layers::Interface;
    photographer.background = Camera::Background::Colour;
    // The target starts out with no opacity, so only the icon covers what lies behind it.
    photographer.backgroundColour = Colour::transparent;
    photographer.target = std::make_shared<Texture>(Image(64, 32));
    photographer.object().transform.SetLocalPosition({0, 0, -10});
    EXPECT_FLOAT_EQ(photographer.aspect(), 2);
    // A camera that draws into a texture doesn't count as the main one.
    EXPECT_EQ(Camera::Main(), &camera);

    camera.backgroundColour = Colour::white;
    Place(Colour::white, {0, 0, 0}, 8).materials.front()->SetTexture("_MainTex", photographer.target);
    const Image screen = Screen::Capture();
    const auto expect = [](const Image::Pixel& pixel, const Image::Pixel& expected) {
        for (size_t channel = 0; channel < 4; ++channel) EXPECT_NEAR(pixel[channel], expected[channel], 3);
    };
    // Half of the icon's colour over white: 0.8 / 2 + 0.5 = 0.9, which is 230; likewise 0.7 gives
    // 179 and 0.6 gives 153.
    expect(screen.At(640, 360), {230, 179, 153, 255});
    expect(screen.At(640, 700), {255, 255, 255, 255});

    const Image picture = photographer.TakePicture(64, 32);
    // The picture keeps the full colour beside its opacity, 0.8 as 204 and not its half. Where
    // nothing was drawn all four channels are 0.
    expect(picture.At(32, 16), {204, 102, 51, 128});
    expect(picture.At(2, 2), {0, 0, 0, 0});
}

TEST_F(PictureTest, CompilesEveryShader) {
    // No picture is taken here, so the painter has to be asked for before a shader is compiled.
    Service<Painter>();
    for (const auto& file :
         std::filesystem::directory_iterator(application.options.assetsFolder / "shaders")) {
        if (ReadFile(file.path()).find("shownColour =") == std::string::npos) continue;  // others include it
        const Shader shader(file.path());
        for (const auto pass :
             {GpuProgram::Pass::Picture, GpuProgram::Pass::FarPicture, GpuProgram::Pass::Shadow})
            EXPECT_NO_THROW(GpuProgram::Of(shader, pass)) << file.path();
    }
}

TEST_F(PictureTest, DrawsSmallerCopiesOfATextureAsItIsNow) {
    const auto texture = std::make_shared<Texture>(Image(64, 64, {255, 0, 0, 255}));
    // The square is 20 pixels wide, so a smaller copy of the 64 pixel texture is shown.
    Place(Colour::white, {0, 0, 0}).materials.front()->SetTexture("_MainTex", texture);
    EXPECT_EQ(At(camera.TakePicture(80, 80), 0, 0), "red");
    // Has the texture ready with its red pixels before Edit replaces them; copies left from then
    // would still show red.
    texture->Prepare();
    texture->Edit() = Image(64, 64, {0, 255, 0, 255});
    EXPECT_EQ(At(camera.TakePicture(80, 80), 0, 0), "green");
}

TEST_F(PictureTest, FollowsAMeshThatChanges) {
    MeshRenderer& square = Place(Colour::white, {-2, 0, 0});
    // Draws the mesh once before it changes, so that the later pictures have to notice the edit.
    EXPECT_EQ(At(camera.TakePicture(80, 80), 2, 0), "black");
    MeshData& data = square.OwnMesh().Edit();
    // Appends a copy, as data would otherwise be read while it grows. Moved by 4, the square at -2
    // appears at 2 as well.
    data.Append(MeshData(data), glm::translate(glm::mat4(1), Vector3(4, 0, 0)));
    // One colour for each corner, four of the old square and four of the new.
    data.colours.assign(8, red);
    const Image grown = camera.TakePicture(80, 80);
    EXPECT_EQ(At(grown, -2, 0), "red");
    EXPECT_EQ(At(grown, 2, 0), "red");
    // Without colours at its corners the mesh shows the material's colour alone.
    square.OwnMesh().Edit().colours.clear();
    square.materials.front()->SetColour("_Color", green);
    EXPECT_EQ(At(camera.TakePicture(80, 80), 2, 0), "green");
}
