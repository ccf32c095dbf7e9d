#pragma once

#include "engine/draw/Mesh.h"
#include "engine/math/Rect.h"

#include <memory>
#include <span>
#include <vector>

namespace Engine {

class Texture;

/// What graphics draw with. Places are in the coordinates of the graphic's rectangle, in canvas units, y up.
/// Colours are mixed as the eye sees them. What is drawn later covers what was drawn before.
class Brush {
public:
    /// The colour that stands out from the plate below: a graphic without a colour of its own has it.
    static constexpr Colour ink{-1, -1, -1, 1};
    /// How far the slanted shapes of our look lean: to the right, as a share of their height.
    static constexpr float lean = 0.14f;

    // What holds for an object and for everything below it.
    float opacity = 1;
    Colour inkColour = Colour::white;  ///< what `ink` stands for
    /// Moves what is drawn, on the canvas.
    void Shift(const Vector2& way);
    /// Shows only what lies within a rectangle; it fades over the given width at the edges.
    void ClipTo(const Rect& area, const Vector2& fade);

    /// A rectangle with round corners, sharp at every size.
    struct Plate {
        Rect place;
        Colour top, bottom;  ///< the colour runs from one to the other
        float radius = 0;    ///< of the corners
        float cut = 0;       ///< how much of the upper right corner is cut off
        float line = 0;      ///< the width of its edge, when only that is drawn
        float blur = 0;      ///< how far its edge fades, for shadows and glows
        float lean = 0;      ///< to the right, as a share of the height
        float past = 0;      ///< how far beyond the clip area it is still seen
    };
    void Add(const Plate& plate);
    /// A plate of one colour that leans as our look does.
    void AddLeaning(const Rect& place, const Colour& colour, float radius, float line = 0);

    /// A part of a picture, given as shares of its width and height.
    void AddPicture(const std::shared_ptr<Texture>& picture, const Rect& place, const Colour& colour,
                    const Rect& part = {0, 0, 1, 1});

    /// A shape that a texture of distances holds: in its red channel 0.5 is the shape's edge, and 1 lies
    /// `reach` pixels of the texture farther inside.
    struct Glyph {
        Rect place;
        Rect part;  ///< as shares of the texture's width and height
        Colour colour;
        float reach = 1;  ///< in pixels of the texture
        float grow = 0;   ///< moves the edge outwards, in pixels of the texture, for outlines
        float lean = 0;   ///< to the right, as a share of the height above `base`
        float base = 0;   ///< the height at which nothing moves
    };
    void Add(const std::shared_ptr<Texture>& distances, const Glyph& glyph);

    /// Triangles of any shape; they are seen from both sides.
    struct Corner {
        Vector2 place;
        Colour colour;
        Vector2 uv{0, 0};  ///< on the picture
    };
    void Add(std::span<const Corner> corners, std::span<const uint32_t> triangles,
             const std::shared_ptr<Texture>& picture = nullptr);

private:
    friend class Canvas;

    // What one draw call takes: everything up to a change of the picture or of the clip area.
    struct Clip {
        Rect area;  ///< in the canvas's coordinates
        Vector2 fade;
        bool operator==(const Clip&) const = default;
    };
    struct Batch {
        std::shared_ptr<Texture> picture;  ///< none as long as nothing in it needs one
        Clip clip;
    };

    // The values tell the shader what shape it is; their last one is the kind.
    enum Kind { Picture, Plated, Distances, Plain };
    uint32_t Begin(const std::shared_ptr<Texture>& picture);
    void AddCorner(const Vector2& place, const Colour& colour, const Vector2& uv, const Vector3& shape,
                   const Vector4& values);
    void AddQuad(const Rect& place, const Rect& part, const Colour& top, const Colour& bottom, float lean,
                 float base, const Vector3& shape, const Vector4& values);

    MeshData* mesh = nullptr;
    std::vector<Batch> batches;  ///< for each part of the mesh; the first `batchCount` are in use
    size_t batchCount = 0;
    Vector3 origin{0}, axisX{1, 0, 0}, axisY{0, 1, 0};  ///< of the graphic's coordinates, on the canvas
    Vector2 shift{0, 0};                                ///< which is a part of the origin
    Clip clip;
};

}  // namespace Engine
