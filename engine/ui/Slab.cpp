/*
 * Draws plates, panels and stripes in layers from back to front: the shadow first, then the lip,
 * then the face over both. Slab::Draw also leaves its shift and its ink on the brush, so that what
 * is drawn after it sinks and changes colour with the plate. How far a plate has gone down is
 * asked of the control at each drawing; without a control it stays up and in use. The colours come
 * from one Looks, shared through Service.
 */
#include "engine/ui/Slab.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Service.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "engine/math/Scalar.h"
#include "engine/ui/Control.h"
#include "engine/ui/Plate.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/ScrollView.h"

namespace Engine {

ENGINE_TYPE(Slab, Panel, Stripes)

namespace {

// All in canvas units.
constexpr float lipHeight = 7;
constexpr float pressDepth = 5;
constexpr float panelLip = 6;
constexpr float shadowBlur = 9;

struct Colours {
    // The name of a look begins the names of its colours: "go" reads goTop, goBottom, goLip and
    // goInk.
    explicit Colours(const std::string& look)
        : top(Style::ColourOf(look + "Top")),
          bottom(Style::ColourOf(look + "Bottom")),
          lip(Style::ColourOf(look + "Lip")),
          ink(Style::ColourOf(look + "Ink")) {}

    Colour top, bottom, lip, ink;
};

struct Looks {
    // A look without a case of its own is drawn as Plain.
    const Colours& Of(Slab::Look look) const {
        switch (look) {
            case Slab::Look::Go:
                return go;
            case Slab::Look::Second:
                return second;
            case Slab::Look::Dark:
                return dark;
            case Slab::Look::Boss:
                return boss;
            case Slab::Look::Plain:
                break;
        }
        return plain;
    }

    Colours go{"go"}, second{"second"}, plain{"plain"}, dark{"dark"}, boss{"boss"};
    Colour flat = Style::ColourOf("disabled");
    Colour flatEdge = Style::ColourOf("disabledEdge");
    Colour flatInk = Style::ColourOf("dust");
    Colour shadow = Style::ColourOf("shadow");
    Colour panelTop = Style::ColourOf("panelTop");
    Colour panelBottom = Style::ColourOf("panelBottom");
    Colour panelLip = Style::ColourOf("panelLip");
    Colour ink = Style::ColourOf("ink");
    Colour stripes[3]{Style::ColourOf("sun"), Style::ColourOf("orange"), Style::ColourOf("flame")};
};

Rect Moved(Rect place, float up) {
    place.y += up;
    return place;
}

// Works on its own copy of the shape, so the caller's plate keeps its place and colours for the
// next layer.
void AddShadow(Brush& brush, Brush::Plate shape, float down, float opacity) {
    shape.place.y -= down;
    shape.top = shape.bottom = Service<Looks>().shadow.WithOpacity(opacity);
    shape.blur = shadowBlur;
    brush.Add(shape);
}

}  // namespace

void Slab::OnCreate() {
    control = object().FindInParents<Control>();
    if (control && control->object().Find<ScrollView>()) control = nullptr;  // keys choose the whole list
}

void Slab::Draw(Brush& brush) {
    const Rect face = rectangle().rect();
    Brush::Plate plate{.place = face, .radius = Plate::RadiusOf(face.height), .lean = Brush::lean};
    if (control && !control->canUse()) {
        // Out of use, the body lies 7 units lower, where the lip would be, and has neither lip nor
        // shadow. The shift below takes the label down by the same 7.
        plate.place = Moved(face, -lipHeight);
        plate.top = plate.bottom = Service<Looks>().flat;
        brush.Add(plate);
        plate.top = plate.bottom = Service<Looks>().flatEdge;
        plate.line = 2;
        brush.Add(plate);
        brush.Shift({0, -lipHeight});
        brush.inkColour = Service<Looks>().flatInk;
        return;
    }

    const Colours& colours = Service<Looks>().Of(look);
    const float press = control ? control->press() : 0;
    // The shadow draws nearer and fades as the plate sinks: 12 units down at 0.36 when up, 10 at
    // 0.28 halfway, 8 at 0.2 when fully pressed.
    AddShadow(brush, plate, LerpUnclamped(12.f, 8.f, press), LerpUnclamped(0.36f, 0.2f, press));
    plate.place = Moved(face, -lipHeight);
    plate.top = plate.bottom = colours.lip;
    brush.Add(plate);

    const Colour pressed = Lerp(colours.bottom, colours.lip, 0.22f);
    // Comes after the lip, which therefore stays in place while face and label sink. Fully pressed
    // they go down 5 of the 7 units, so 2 units of lip still show.
    brush.Shift({0, -press * pressDepth});
    brush.inkColour = colours.ink;
    plate.place = face;
    plate.top = Lerp(colours.top, pressed, press);
    plate.bottom = Lerp(colours.bottom, pressed, press);
    brush.Add(plate);
    if (press >= 0.5f) return;
    const bool isLight = look == Look::Go || look == Look::Plain;
    const Colour shine = Colour::white.WithOpacity(isLight ? 0.6f : 0.25f);
    brush.AddLeaning({face.x + face.height * Brush::lean / 2 + 8, face.top() - 7, face.width - 18, 3}, shine,
                     1.5f);
}

void Panel::Draw(Brush& brush) {
    const Rect place = rectangle().rect();
    Brush::Plate plate{.place = place, .radius = isCard ? 16.f : 18.f, .cut = isCard ? 24.f : 28.f};
    AddShadow(brush, plate, 10, 0.36f);
    // A panel is never pressed, so the brush is not shifted, and its lip always shows 6 units.
    plate.place = Moved(place, -panelLip);
    plate.top = plate.bottom = Service<Looks>().panelLip;
    brush.Add(plate);
    plate.place = place;
    plate.top = Service<Looks>().panelTop;
    plate.bottom = Service<Looks>().panelBottom;
    brush.Add(plate);
    brush.inkColour = Service<Looks>().ink;
}

void Stripes::Draw(Brush& brush) {
    constexpr float height = 6, step = 9;
    Rect place = rectangle().rect();
    place = {place.x, place.top() - height, place.width, height};
    for (const Colour& stripe : Service<Looks>().stripes) {
        brush.AddLeaning(place, stripe, 2);
        // Each stripe lies 9 units below the one before, which leaves gaps of 3 between heights of
        // 6. Moving left by the lean over those 9 units keeps the slanted ends on one line.
        place.x -= step * Brush::lean;
        place.y -= step;
    }
}

}  // namespace Engine
