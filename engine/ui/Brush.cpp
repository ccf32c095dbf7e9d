/*
 * Gathers what graphics draw into one mesh and splits its triangles into batches, one for each
 * draw call. Whatever is drawn goes through Begin, which continues the last batch or opens another
 * when the picture or clip area differs; then corners and indices are appended to that batch's
 * part. The corners carry the shape's measures and kind in their normals, uvs and weights. The
 * mesh has to be set before anything is added.
 */
#include "engine/ui/Brush.h"

#include <algorithm>

namespace Engine {

void Brush::Shift(const Vector2& way) {
    shift += way;
    origin += Vector3(way, 0);
}

void Brush::ClipTo(const Rect& area, const Vector2& fade) {
    const Vector2 a(origin + axisX * area.left() + axisY * area.bottom());
    const Vector2 b(origin + axisX * area.right() + axisY * area.top());
    const Vector2 least = glm::max(glm::min(a, b), Vector2(clip.area.left(), clip.area.bottom()));
    const Vector2 most = glm::min(glm::max(a, b), Vector2(clip.area.right(), clip.area.top()));
    // Areas that do not meet give width 0, not a negative one: 10 to 20 within 30 to 40 starts at
    // 30, and its end is raised from 20 to 30.
    clip = {Rect::FromEdges(least.x, least.y, std::max(most.x, least.x), std::max(most.y, least.y)), fade};
}

uint32_t Brush::Begin(const std::shared_ptr<Texture>& picture) {
    // A batch without a picture still takes any, and shapes without one fit into any batch, so
    // plates and glyphs of one clip area can share a draw call.
    const auto fits = [&](const Batch& batch) {
        return batch.clip == clip && (!picture || !batch.picture || batch.picture == picture);
    };
    if (batchCount == 0 || !fits(batches[batchCount - 1])) {
        if (++batchCount > batches.size()) batches.emplace_back();
        if (batchCount > mesh->parts.size()) mesh->parts.emplace_back();
        batches[batchCount - 1] = {nullptr, clip};
    }
    if (picture) batches[batchCount - 1].picture = picture;
    return static_cast<uint32_t>(mesh->positions.size());
}

void Brush::AddCorner(const Vector2& place, const Colour& colour, const Vector2& uv, const Vector3& shape,
                      const Vector4& values) {
    const Colour& shown = colour.r < 0 ? inkColour : colour;
    mesh->positions.push_back(origin + axisX * place.x + axisY * place.y);
    mesh->normals.push_back(shape);
    // Ink keeps its own alpha: ink at 0.5 with an opaque inkColour and opacity 0.8 gives 0.4.
    mesh->colours.push_back({shown.r, shown.g, shown.b, shown.a * opacity * (colour.r < 0 ? colour.a : 1)});
    mesh->uvs.push_back(uv);
    mesh->weights.push_back(values);
}

void Brush::AddQuad(const Rect& place, const Rect& part, const Colour& top, const Colour& bottom,
                    float leaning, float base, const Vector3& shape, const Vector4& values) {
    const uint32_t first = static_cast<uint32_t>(mesh->positions.size());
    // From 0 to 100 with base 50 and a leaning of 0.14, the bottom edge moves 7 to the left and
    // the top edge 7 to the right.
    const float below = (place.bottom() - base) * leaning, above = (place.top() - base) * leaning;
    AddCorner({place.left() + below, place.bottom()}, bottom, {part.left(), part.bottom()}, shape, values);
    AddCorner({place.left() + above, place.top()}, top, {part.left(), part.top()}, shape, values);
    AddCorner({place.right() + above, place.top()}, top, {part.right(), part.top()}, shape, values);
    AddCorner({place.right() + below, place.bottom()}, bottom, {part.right(), part.bottom()}, shape, values);
    const uint32_t triangles[] = {first, first + 1, first + 2, first + 2, first + 3, first};
    auto& all = mesh->parts[batchCount - 1];
    all.insert(all.end(), std::begin(triangles), std::end(triangles));
}

void Brush::Add(const Plate& plate) {
    if (plate.place.width <= 0 || plate.place.height <= 0) return;
    const Clip usual = clip;
    // Begin copies the wider area into the batch, so clip can go back at once.
    if (plate.past > 0)
        clip = {Rect::FromEdges(clip.area.left() - plate.past, clip.area.bottom() - plate.past,
                                clip.area.right() + plate.past, clip.area.top() + plate.past),
                {0, 0}};
    Begin(nullptr);
    clip = usual;
    // Room around the plate for its soft edge.
    const float room = plate.blur * 3 + 2;
    const Vector2 half = plate.place.size() / 2.f;
    const Rect around = Rect::FromEdges(plate.place.left() - room, plate.place.bottom() - room,
                                        plate.place.right() + room, plate.place.top() + room);
    const Rect fromMiddle = {-half.x - room, -half.y - room, around.width, around.height};
    // The quad is taller than the plate, so the colours run on: from 0.2 below to 0.6 above over a
    // height of 100, a room of 10 adds 0.04 at each end, and the plate's own edges get the exact
    // colours. Ink is left out, since its negative red is only a mark.
    const Colour more =
        plate.top.r < 0 ? Colour::transparent : (plate.top - plate.bottom) * (room / plate.place.height);
    const float radius = std::min({plate.radius, half.x, half.y});
    AddQuad(around, fromMiddle, plate.top + more, plate.bottom - more, plate.lean, plate.place.centre().y,
            {half, radius}, {plate.line, plate.blur, plate.cut, Plated});
}

void Brush::AddLeaning(const Rect& place, const Colour& colour, float radius, float line) {
    Add({.place = place, .top = colour, .bottom = colour, .radius = radius, .line = line, .lean = lean});
}

void Brush::AddPicture(const std::shared_ptr<Texture>& picture, const Rect& place, const Colour& colour,
                       const Rect& part) {
    Begin(picture);
    AddQuad(place, part, colour, colour, 0, 0, {}, {0, 0, 0, Picture});
}

void Brush::Add(const std::shared_ptr<Texture>& distances, const Glyph& glyph) {
    Begin(distances);
    AddQuad(glyph.place, glyph.part, glyph.colour, glyph.colour, glyph.lean, glyph.base,
            {glyph.reach, glyph.grow, 0}, {0, 0, 0, Distances});
}

void Brush::Add(std::span<const Corner> corners, std::span<const uint32_t> triangles,
                const std::shared_ptr<Texture>& picture) {
    // The given indices count from 0; with 40 corners in the mesh already, 0, 1 and 2 become 40,
    // 41 and 42.
    const uint32_t first = Begin(picture);
    for (const Corner& corner : corners)
        AddCorner(corner.place, corner.colour, corner.uv, {}, {0, 0, 0, picture ? Picture : Plain});
    for (const uint32_t corner : triangles) mesh->parts[batchCount - 1].push_back(first + corner);
}

}  // namespace Engine
