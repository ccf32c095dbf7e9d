/*
 * Keeps two depth maps of the sun's shadows up to date and redraws only what has to be. The public
 * Update sorts casters into still and moving ones, then finds for each map the slice of the view
 * that it serves, moves the kept area there, and draws still shadows where they are missing or out
 * of date. These go to one texture; changed places are copied from it to a second, which also gets
 * the moving shadows. Pixels are counted in the sun's axes and wrap around the texture, so a place
 * keeps its pixel while the camera travels.
 */
#include "engine/draw/ShadowMaps.h"

#include "engine/draw/ViewVolume.h"
#include "engine/math/Quaternion.h"

#include <algorithm>
#include <cmath>

#include <glm/gtc/matrix_transform.hpp>

namespace Engine {
namespace {

constexpr float depthReach = 2000;            // metres that the maps hold towards the sun and away from it
constexpr float usualShadow = 7;              // metres up to the ground, from what does not fly high
constexpr float longestShadow = 40;           // metres from what moves
constexpr int margin = 96;                    // pixels that come into a map before they are seen
constexpr float softEdge[] = {0.02f, 0.12f};  // metres, in each map

// All that a camera sees between two distances: its box in the sun's axes, and the radius of a ball around
// it, which is the same whatever way the camera looks.
struct Slice {
    Bounds box;
    float radius = 0;
};

Slice SliceOf(const FrameValues& values, float nearest, float farthest, const glm::mat4& toSunAxes) {
    const Vector3 eye(values.eye), gaze(values.gaze);
    Slice slice;
    float halfDiagonals[2] = {};  // of its front and its back
    for (const float x : {-1.0f, 1.0f})
        for (const float y : {-1.0f, 1.0f}) {
            const Vector4 front = values.fromClip * Vector4(x, y, -1, 1);
            const Vector4 back = values.fromClip * Vector4(x, y, 1, 1);
            const Vector3 origin = Vector3(front) / front.w;
            const Vector3 way = Vector3(back) / back.w - origin;
            const float start = glm::dot(origin - eye, gaze);
            for (const bool isBack : {false, true}) {
                const float distance = isBack ? farthest : nearest;
                const Vector3 corner = origin + way * ((distance - start) / glm::dot(way, gaze));
                slice.box.Enclose(Vector3(toSunAxes * Vector4(corner, 1)));
                // Each corner overwrites the one before. This relies on a view that is symmetric
                // about the gaze, where all four lie equally far from it.
                halfDiagonals[isBack] = glm::length(corner - eye - gaze * distance);
            }
        }
    // The ball's middle lies as far from the corners of the front as from those of the back.
    const auto [front, back] = halfDiagonals;
    const float length = farthest - nearest;
    // With length 10, front 1 and back 5, the middle is (100 + 25 - 1) / 20 = 6.2, and the radius
    // hypot(3.8, 5) rounds up to 7. In a very wide view the middle would fall behind the back, so
    // it is held there. The farthest distance must exceed the nearest, or this divides by zero.
    const float middle = std::min((length * length + back * back - front * front) / (2 * length), length);
    slice.radius = std::ceil(std::hypot(length - middle, back));
    return slice;
}

}  // namespace

ShadowMaps::ShadowMaps(int size)
    : size(size),
      still(size, size, GpuTexture::Format::Depth),
      complete(size, size, GpuTexture::Format::Depth),
      maps{Map{{still, size, size, 0}, {complete, size, size, 0}, 0.08f},
           Map{{still, size, size, 1}, {complete, size, size, 1}, 0.3f}} {}

void ShadowMaps::Update(const Camera& camera, const std::vector<Caster>& casters, float lowest,
                        FrameValues& values, const DrawCaster& draw) {
    // Points to the caller's function, so it holds only until this call returns.
    drawCaster = &draw;
    // Tracks run along x, and so do the maps: little comes into view at a time.
    const Vector3 fromSun = -Vector3(values.toSun);
    const Quaternion turn = LookRotation(fromSun, glm::cross(fromSun, Vector3(1, 0, 0)));
    const glm::mat4 axes = glm::mat4_cast(glm::inverse(turn));
    const float depth = (axes * values.eye).z;
    // Stored depths and pixels are tied to these axes and this middle. A turned sun, another
    // camera or more than 1000 metres of travel in depth therefore empties both maps.
    if (viewer.get() != &camera || axes != toSunAxes || std::abs(depth - middle) > depthReach / 2) {
        viewer = camera;
        toSunAxes = axes;
        middle = depth;
        known.clear();
        for (Map& map : maps) map.kept = {};
    }
    // Must follow the reset, because it compares boxes in the new axes with the known ones.
    FindChanges(casters);

    const ViewVolume whole(values.toClip);
    for (size_t i = 0; i < maps.size(); ++i) {
        Map& map = maps[i];
        const int index = static_cast<int>(i);
        // The first two values of shadowReach come in as the far ends of the slices; the last two
        // are filled in below.
        const float nearest = i ? values.shadowReach[0] : 0, reach = values.shadowReach[index];
        const Slice slice = SliceOf(values, nearest, reach, toSunAxes);
        const float side = 2 * slice.radius, pixel = side / static_cast<float>(size);
        // Pixels of another size would put each place elsewhere on the map. The radius does not
        // depend on where the camera looks, so turning it does not lead here.
        if (map.pixel != pixel) map.kept = {};
        map.pixel = pixel;
        std::vector<Thrown> seenOthers;
        const Vector3 eye(values.eye), gaze(values.gaze);
        const ViewVolume view = whole.Between(eye, gaze, nearest, reach);
        const float away = std::max(glm::dot(fromSun, gaze), 0.0f) * usualShadow;
        std::ranges::copy_if(fromOthers, std::back_inserter(seenOthers), [&](const Thrown& shadow) {
            const Bounds& box = shadow.caster->box;
            // Depth of the box's farthest point along the gaze. If that is 18, the slice begins at
            // 20 and the light runs half along the gaze, then 18 + 0.5 * 7 = 21.5 keeps the
            // caster; with light against the gaze it is dropped.
            const float end = glm::dot(box.centre() - eye, gaze) + glm::dot(box.size(), glm::abs(gaze)) / 2;
            return end + away >= nearest && view.Meets(box, fromSun * longestShadow);
        });
        for (const Thrown& shadow : fromStill) {
            const Bounds& box = shadow.caster->box;
            const Vector3 edge(2 * (softEdge[i] + pixel));
            // How far light travels from the top of the box down to the lowest ground: from 10
            // metres up, with fromSun.y at -0.5, it is 20. A sun near the horizon would make this
            // endless, so the full reach stands in.
            const float way =
                fromSun.y < -0.1f ? std::max((lowest - box.max.y) / fromSun.y, 0.0f) : depthReach;
            shadow.known->isSeen[i] = view.Meets({box.min - edge, box.max + edge}, fromSun * way);
        }
        Update(i, slice.box, seenOthers);

        // From the cube that was drawn to places on the texture. Small numbers keep them exact.
        const glm::ivec2 origin = TileAt(map, map.kept.from);
        // Turns -1 to 1 into 0 to 1. Where the kept area runs on into the next copy, places come
        // out above 1.
        values.toShadow[i] =
            glm::scale(glm::translate(glm::mat4(1), Vector3(0.5f)), Vector3(0.5f)) * ToClip(map, origin);
        values.shadowReach[2 + index] = softEdge[i] / side;
        values.shadowLift[index] = softEdge[i] + pixel;
    }
}

void ShadowMaps::FindChanges(const std::vector<Caster>& casters) {
    ++picture;
    changes.clear();
    fromStill.clear();
    fromOthers.clear();
    for (const Caster& caster : casters) {
        const Bounds box = caster.box.Transformed(toSunAxes);
        if (!caster.renderer->isStill) {
            fromOthers.push_back({&caster, box});
            continue;
        }
        // The address of the entry goes into fromStill. An unordered_map keeps it valid while
        // others are added or erased.
        Known& entry = known[caster.renderer];
        // A new entry ends up here too; its box is still empty, and Move skips it. Replacing the
        // entry also resets isInMap, so the shadow is drawn again.
        if (entry.renderer.get() != caster.renderer || entry.box != box) {
            changes.push_back(entry.box);
            entry = {*caster.renderer, box};
        }
        entry.picture = picture;
        fromStill.push_back({&caster, box, &entry});
    }
    // Entries that this picture did not stamp belong to things that are gone or no longer still;
    // their old places must be redrawn.
    std::erase_if(known, [&](const auto& each) {
        const bool isGone = each.second.picture != picture;
        if (isGone) changes.push_back(each.second.box);
        return isGone;
    });
}

void ShadowMaps::Update(size_t index, const Bounds& seen, const std::vector<Thrown>& fromMoving) {
    Map& map = maps[index];
    std::vector<Area> anew = Move(map, AreaOf(seen, map.pixel));
    DrawStill(index, anew);

    // Where moving shadows fell last time, the copy of the still map wipes them out. It has to
    // come after DrawStill, which may add to the list, and before the new moving shadows are
    // drawn.
    for (const Area& area : map.moved) Add(anew, area.Common(map.kept));
    for (const Area& area : anew)
        ForEachTile(map, area, [&](const glm::ivec2& origin, const Area& part) {
            map.still.CopyDepthTo(map.complete, part.from - origin, part.to - origin);
        });
    map.moved.clear();
    for (const Thrown& shadow : fromMoving) Add(map.moved, AreaOf(shadow.box, map.pixel).Common(map.kept));
    DrawInto(map.complete, map, map.kept, fromMoving);
}

std::vector<ShadowMaps::Area> ShadowMaps::Move(Map& map, const Area& needed) const {
    const Area before = map.kept, now = Cover(before, needed), kept = before.Common(now);
    map.kept = now;
    // Only now may start change: it decides which texture pixel a place gets, so shifting it would
    // misplace all that is kept.
    if (kept.isEmpty()) {
        map.start = (now.from + now.to - size) / 2;  // in the middle of a copy, so that all is drawn once
        return {now};
    }
    std::vector<Area> anew;
    // New strips on the left and right in full height, then below and above between them. If 0 to
    // 1000 becomes 100 to 1100 in x alone, only 1000 to 1100 is left; Add ignores the empty ones.
    Add(anew, {now.from, {kept.from.x, now.to.y}});
    Add(anew, {{kept.to.x, now.from.y}, now.to});
    Add(anew, {{kept.from.x, now.from.y}, {kept.to.x, kept.from.y}});
    Add(anew, {{kept.from.x, kept.to.y}, {kept.to.x, now.to.y}});
    for (const Bounds& box : changes)
        if (!box.isEmpty()) Add(anew, AreaOf(box, map.pixel).Common(now));
    return anew;
}

ShadowMaps::Area ShadowMaps::Cover(Area area, const Area& needed) const {
    if (area.Common(needed).isEmpty()) {
        // Half the spare pixels go to each side, up to the margin: a need of 1900 on a map of 2048
        // gets 74.
        const glm::ivec2 room = glm::clamp((size - (needed.to - needed.from)) / 2, 0, margin);
        return {needed.from - room, needed.to + room};
    }
    for (int axis = 0; axis < 2; ++axis) {
        int &from = area.from[axis], &to = area.to[axis];
        // The margin saves drawing on the next pictures. On a map of 2048 that keeps 0 to 2048, a
        // need up to 2060 moves it to 108 to 2156.
        if (needed.from[axis] < from) from = needed.from[axis] - margin, to = std::min(to, from + size);
        if (needed.to[axis] > to) to = needed.to[axis] + margin, from = std::max(from, to - size);
    }
    return area;
}

void ShadowMaps::Add(std::vector<Area>& areas, Area added) {
    if (added.isEmpty()) return;
    // The added area grows as it swallows others, so later ones are tested against the larger box.
    std::erase_if(areas, [&added](const Area& area) {
        if (area.Common(added).isEmpty()) return false;
        added = {glm::min(area.from, added.from), glm::max(area.to, added.to)};
        return true;
    });
    areas.push_back(added);
}

void ShadowMaps::DrawStill(size_t index, std::vector<Area>& anew) const {
    const Map& map = maps[index];
    std::vector<Thrown> remaining, coming;
    for (const Thrown& shadow : fromStill) {
        // True means that the shadow is on the map wherever its box meets the kept area. An unseen
        // thing loses this once a redrawn area touches it, since it is left out there.
        bool& isInMap = shadow.known->isInMap[index];
        const Area own = AreaOf(shadow.box, map.pixel);
        if (shadow.known->isSeen[index])
            (isInMap ? remaining : coming).push_back(shadow);
        else if (std::ranges::any_of(anew, [&](const Area& area) { return !area.Common(own).isEmpty(); }))
            isInMap = false;
    }
    for (const Area& area : anew) {
        Clear(map, area);
        DrawInto(map.still, map, area, remaining);
    }
    DrawInto(map.still, map, map.kept, coming);
    // Added only after the loop that clears, so that these places are copied to the complete map
    // without being wiped first.
    for (const Thrown& shadow : coming) {
        shadow.known->isInMap[index] = true;
        Add(anew, AreaOf(shadow.box, map.pixel).Common(map.kept));
    }
}

// From the world to the cube that is drawn, for the copy of the map that begins at a pixel.
glm::mat4 ShadowMaps::ToClip(const Map& map, const glm::ivec2& origin) const {
    const Vector2 start = Vector2(origin) * map.pixel, end = Vector2(origin + size) * map.pixel;
    return glm::orthoLH_NO(start.x, end.x, start.y, end.y, middle - depthReach, middle + depthReach) *
           toSunAxes;
}

glm::ivec2 ShadowMaps::TileAt(const Map& map, const glm::ivec2& place) const {
    // The remainder is negative for places before start, hence the second step. With start 0 and
    // size 2048, pixel -5 gives 2043 and so the copy that begins at -2048.
    const glm::ivec2 inside = (place - map.start) % size;
    return place - (inside + size) % size;
}

// Calls a function with each copy of the map that an area touches: where the copy begins, and which part of
// the area lies on it.
template <class Function>
void ShadowMaps::ForEachTile(const Map& map, const Area& area, Function function) const {
    // With copies at 0 and 2048, an area from 2000 to 2100 is split at 2048, and its second part
    // lands on pixels 0 to 52 of the texture.
    const glm::ivec2 first = TileAt(map, area.from);
    for (int x = first.x; x < area.to.x; x += size)
        for (int y = first.y; y < area.to.y; y += size)
            function(glm::ivec2(x, y), area.Common({{x, y}, {x + size, y + size}}));
}

void ShadowMaps::Clear(const Map& map, const Area& area) const {
    ForEachTile(map, area, [&](const glm::ivec2& origin, const Area& part) {
        map.still.Use();
        GpuTarget::Limit(part.from - origin, part.to - origin);
        GpuTarget::ClearDepth();
    });
}

void ShadowMaps::DrawInto(const GpuTarget& target, const Map& map, const Area& area,
                          const std::vector<Thrown>& shadows) const {
    if (shadows.empty()) return;
    ForEachTile(map, area, [&](const glm::ivec2& origin, const Area& part) {
        FrameValues values{};
        // Each copy needs its own matrix, so the values are set anew before its casters are drawn.
        values.toClip = ToClip(map, origin);
        sunValues.Set(&values, sizeof values);
        target.Use();
        GpuTarget::Limit(part.from - origin, part.to - origin);
        for (const Thrown& shadow : shadows)
            if (!AreaOf(shadow.box, map.pixel).Common(part).isEmpty())
                (*drawCaster)(shadow.caster->call, map.smallest);
    });
}

}  // namespace Engine
