#include "game/scenes/Quarry.h"

#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Resources.h"
#include "engine/data/Type.h"
#include "engine/draw/Atmosphere.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Light.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/Model.h"
#include "engine/input/Keys.h"
#include "engine/math/Quaternion.h"

using namespace Engine;

ENGINE_TYPE(Quarry)

namespace {

Colour Read(const char* code) {
    return Colour::Parse(code, Colour::white);
}

std::shared_ptr<Mesh> MakeBox() {
    MeshData data;
    for (int axis = 0; axis < 3; ++axis)
        for (const float side : {-0.5f, 0.5f}) {
            const auto first = static_cast<uint32_t>(data.positions.size());
            for (const float u : {side, -side})
                for (const float v : {-0.5f, 0.5f}) {
                    Vector3 corner, normal(0);
                    corner[axis] = side;
                    corner[(axis + 1) % 3] = u;
                    corner[(axis + 2) % 3] = v;
                    normal[axis] = side * 2;
                    data.positions.push_back(corner);
                    data.normals.push_back(normal);
                }
            for (const uint32_t corner : {0, 1, 2, 2, 1, 3}) data.parts.front().push_back(first + corner);
        }
    return std::make_shared<Mesh>(std::move(data));
}

}  // namespace

void Quarry::OnCreate() {
    SceneObject& camera = SceneObject::Create("Camera", &object());
    camera.transform.SetLocalPosition({0.7f, 1.4f, -4});
    camera.transform.SetLocalRotation(LookRotation({0, -0.4f, 4}));
    camera.Add<Camera>();

    SceneObject& sun = SceneObject::Create("Sun", &object());
    sun.transform.SetLocalRotation(LookRotation({-0.472f, -0.755f, 0.456f}));
    sun.Add<Light>();
    sun.Add<Atmosphere>().SetFog({{0, 0, Read("#FFD9A6")},
                                  {16, 0, Read("#FFD9A6")},
                                  {45, 0.14f, Read("#FFD2A4")},
                                  {110, 0.42f, Read("#F9C9AC")},
                                  {260, 0.7f, Read("#EFC6B8")},
                                  {600, 0.84f, Read("#DDC3C8")},
                                  {1500, 0.95f, Read("#EAD3CC")}});

    const auto box = MakeBox();
    const auto place = [&](const char* colour, const Vector3& position, const Vector3& size) {
        SceneObject& block = SceneObject::Create("Block", &object());
        block.transform.SetLocalPosition(position);
        block.transform.SetLocalScale(size);
        MeshRenderer& renderer = block.Add<MeshRenderer>();
        renderer.mesh = box;
        renderer.materials = {std::make_shared<Material>()};
        renderer.materials.front()->SetColour("_Color", Read(colour));
    };
    place("#E9A968", {0, -0.5f, 0}, {400, 1, 400});
    Resources::Load<Model>("bike")->Instantiate("Bike", &object());
    Resources::Load<Model>("rider")->Instantiate("Rider", &object());
    place("#0E9FA6", {2, 1, 1}, {1, 2, 1});
    place("#FFF3DC", {-3, 0.25f, -1}, {2, 0.5f, 0.5f});
    place("#D98A52", {20, 5, 60}, {20, 20, 10});
}

void Quarry::OnFrame() {
    if (Keys::wentDown(Key::Escape)) Application::Current().Quit();
}
