/*
 * Gathers developers' lines in one renderer, reached through Service, and drops each again once
 * the frame or fixed step it was added in is over. Adding a line stores it and marks the mesh as
 * out of date; Collect drops what is old and builds the mesh anew if anything changed. So all
 * lines share one mesh, one material and one draw call.
 */
#include "engine/draw/DebugLines.h"

#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/data/Service.h"
#include "engine/draw/Renderer.h"

#include <limits>
#include <utility>

namespace Engine {
namespace {

// Draws each line as a strip of two triangles that always faces the screen: the shader moves the corners.
class LineRenderer : public Renderer {
public:
    LineRenderer() {
        materials.push_back(std::make_shared<Material>("Line"));
        sortingLayer = std::numeric_limits<int>::max();
        castsShadow = false;
    }

    void Add(const Vector3& from, const Vector3& to, const Colour& colour, DebugLines::Lasting lasting,
             float width) {
        DropOld();
        lines.push_back({from, to, colour, lasting, width, Now(lasting)});
        isMeshCurrent = false;
    }

    Bounds bounds() const override {
        Bounds box;
        for (const Line& line : lines) {
            box.Enclose(line.from);
            box.Enclose(line.to);
        }
        return box;
    }

    void Collect(const Camera&, std::vector<DrawCall>& calls) override {
        DropOld();
        if (!isMeshCurrent) FillMesh();
        if (!lines.empty()) calls.push_back({&mesh, 0, materials.front().get(), glm::mat4(1)});
    }

private:
    struct Line {
        Vector3 from, to;
        Colour colour;
        DebugLines::Lasting lasting;
        float width;
        double time;  ///< number of the frame, or time of the step, that it was added in
    };

    static double Now(DebugLines::Lasting lasting) {
        const Clock& clock = Application::Current().clock;
        return lasting == DebugLines::Lasting::Frame ? static_cast<double>(clock.frame) : clock.stepTime;
    }

    // Both clocks are compared first, so the list is searched once for a frame and step, however
    // many lines are added. A FixedStep line survives frames without a new step, and the mesh is
    // kept when nothing was dropped.
    void DropOld() {
        const std::pair now{Now(DebugLines::Lasting::Frame), Now(DebugLines::Lasting::FixedStep)};
        if (std::exchange(lastDrop, now) == now) return;
        if (std::erase_if(lines, [](const Line& line) { return line.time != Now(line.lasting); }) > 0)
            isMeshCurrent = false;
    }

    void FillMesh() {
        MeshData& data = mesh.Edit();
        data = {};
        for (const Line& line : lines) {
            const auto first = static_cast<uint32_t>(data.positions.size());
            for (const float end : {0.0f, 1.0f})
                for (const float side : {-1.0f, 1.0f}) {
                    // Each corner carries the line's other end as its normal and the width in its
                    // uv. Seen from the second end the line runs the other way, so the side
                    // changes its sign there: side 1 has 1 at the first end and -1 at the second.
                    data.positions.push_back(end == 0 ? line.from : line.to);
                    data.normals.push_back(end == 0 ? line.to : line.from);
                    data.colours.push_back(line.colour);
                    data.uvs.emplace_back(side * (end == 0 ? 1 : -1), line.width);
                }
            for (const uint32_t corner : {0, 1, 2, 2, 1, 3}) data.parts.front().push_back(first + corner);
        }
        isMeshCurrent = true;
    }

    std::vector<Line> lines;
    std::pair<double, double> lastDrop;
    Mesh mesh;
    bool isMeshCurrent = false;
};

}  // namespace

void DebugLines::Add(const Vector3& from, const Vector3& to, const Colour& colour, Lasting lasting,
                     float width) {
    Service<LineRenderer>().Add(from, to, colour, lasting, width);
}

}  // namespace Engine
