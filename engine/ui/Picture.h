#pragma once

#include "engine/draw/Texture.h"
#include "engine/ui/Graphic.h"

namespace Engine {

/// A picture, tinted by its colour: white shows it as it is, none of its own the ink of what it lies on.
class Picture : public Graphic {
public:
    enum class Fill {
        All,
        FromLeft,
        FromBottom,
        Clock  ///< like a hand that runs from the top to the right
    };
    BOOST_DESCRIBE_NESTED_ENUM(Fill, All, FromLeft, FromBottom, Clock)

    std::shared_ptr<Texture> texture;
    bool keepsShape = true;  ///< as large as fits into the rectangle without being stretched
    bool covers = false;     ///< so large instead that nothing of the rectangle is left free
    /// The edge, in pixels of the picture, that is not stretched when the picture is (nine-slice); it is
    /// drawn `borderScale` canvas units wide for each pixel.
    float border = 0;
    float borderScale = 1;
    Fill fill = Fill::All;
    float amount = 1;  ///< how much of it is shown by `fill`, 0 to 1

    void Draw(Brush& brush) override;

    ENGINE_DESCRIBE(Picture, (Graphic), texture, keepsShape, covers, border, borderScale, fill, amount)

private:
    void DrawSlices(Brush& brush, const Rect& place) const;
    void DrawClock(Brush& brush, const Rect& place) const;
};

/// A line through points of its rectangle's coordinates.
class Polyline : public Graphic {
public:
    std::vector<Vector2> points;
    float width = 4;  ///< in canvas units
    bool isClosed = false;

    void Draw(Brush& brush) override;

    ENGINE_DESCRIBE(Polyline, (Graphic), points, width, isClosed)

private:
    std::vector<Brush::Corner> corners;
    std::vector<uint32_t> triangles;
};

}  // namespace Engine
