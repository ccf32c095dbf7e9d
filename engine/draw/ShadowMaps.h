#pragma once

#include "engine/core/Ref.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/gpu/GpuProgram.h"
#include "engine/draw/gpu/GpuTarget.h"
#include "engine/draw/gpu/GpuTexture.h"

#include <array>
#include <functional>
#include <unordered_map>
#include <vector>

namespace Engine {

/// Where the sun's light ends: one map for what is near the camera, and a coarser one for what is farther
/// away.
///
/// A map lies on the plane that the sun looks onto and repeats there like a wallpaper. So each place keeps
/// its pixels while the camera travels on: only what comes into view is drawn, and what moves.
class ShadowMaps {
public:
    /// Something that throws a shadow.
    struct Caster {
        const Renderer* renderer;
        DrawCall call;
        Bounds box;  ///< in the world
    };

    /// Draws a caster without what is smaller than a size in metres.
    using DrawCaster = std::function<void(const DrawCall&, float smallest)>;

    /// Takes how many pixels a map has each way.
    explicit ShadowMaps(int size);

    const int size;

    /// Brings the maps up to date with what a camera sees, and tells the shaders how to read them. Takes a
    /// function that draws a caster, and how low that lies onto which shadows fall.
    void Update(const Camera& camera, const std::vector<Caster>& casters, float lowest, FrameValues& values,
                const DrawCaster& draw);
    void Bind() const { complete.Bind(GpuProgram::shadowMapUnit); }

private:
    /// Pixels of a map, counted from the middle of the world; `to` lies outside.
    struct Area {
        glm::ivec2 from{0}, to{0};

        bool isEmpty() const { return from.x >= to.x || from.y >= to.y; }
        Area Common(const Area& other) const { return {glm::max(from, other.from), glm::min(to, other.to)}; }
    };
    /// Takes a box in the sun's axes and the side of a pixel.
    static Area AreaOf(const Bounds& box, float pixel) {
        return {glm::ivec2(glm::floor(Vector2(box.min) / pixel)),
                glm::ivec2(glm::floor(Vector2(box.max) / pixel)) + 1};
    }

    struct Map {
        GpuTarget still, complete;
        float smallest;           ///< metres; what is smaller throws no shadow there
        float pixel = 0;          ///< its side in metres
        glm::ivec2 start{0};      ///< a pixel at which a copy of the map begins
        Area kept;                ///< where the map is up to date
        std::vector<Area> moved;  ///< where other things threw theirs in the last picture
    };

    /// A still thing. Its shadow comes into a map when it can be seen there, and stays.
    struct Known {
        Ref<const Renderer> renderer;
        Bounds box;                               ///< in the sun's axes, as all that follows
        uint64_t picture = 0;                     ///< the last one that had it
        std::array<bool, 2> isInMap{}, isSeen{};  ///< for each map
    };

    struct Thrown {
        const Caster* caster;
        Bounds box;
        Known* known = nullptr;  ///< none for what moves
    };

    void FindChanges(const std::vector<Caster>& casters);
    void Update(size_t index, const Bounds& seen, const std::vector<Thrown>& fromMoving);
    /// Brings a map to where it is needed, and returns where its shadows of still things are out of date.
    std::vector<Area> Move(Map& map, const Area& needed) const;
    /// The area moved or enlarged as little as it takes to cover what is needed.
    Area Cover(Area area, const Area& needed) const;
    /// Adds an area to a list. Those that it touches become one with it.
    static void Add(std::vector<Area>& areas, Area added);
    /// Draws the shadows of still things there, and those that come into view, whose areas it adds.
    void DrawStill(size_t index, std::vector<Area>& anew) const;
    glm::mat4 ToClip(const Map& map, const glm::ivec2& origin) const;
    /// Where the copy of the map begins that holds a pixel.
    glm::ivec2 TileAt(const Map& map, const glm::ivec2& place) const;
    template <class Function>
    void ForEachTile(const Map& map, const Area& area, Function function) const;
    void Clear(const Map& map, const Area& area) const;
    void DrawInto(const GpuTarget& target, const Map& map, const Area& area,
                  const std::vector<Thrown>& shadows) const;

    GpuTexture still, complete;  ///< without what moves, and with it
    std::array<Map, 2> maps;
    GpuValues sunValues{GpuValues::Kind::Frame};
    std::unordered_map<const Renderer*, Known> known;
    uint64_t picture = 0;

    // Of the picture that is being drawn.
    const DrawCaster* drawCaster = nullptr;
    std::vector<Thrown> fromStill, fromOthers;
    std::vector<Bounds> changes;  ///< where still things came, went or changed

    // Of the last picture, too.
    Ref<const Camera> viewer;
    glm::mat4 toSunAxes{0};  ///< from the world to the sun's axes, whose z leads away from it
    float middle = 0;        ///< of the depths that the maps can hold, on that z
};

}  // namespace Engine
