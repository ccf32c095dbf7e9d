/*
 * Shows one page template at a time and turns forwards and backwards through them in a circle; the
 * other components give such pages something to look at. GalleryTurner passes its clicks up to the
 * Gallery among its parents. The rest hold controls down, draw bent stripes, feed texts, a timer
 * and a long list, or name the song that plays.
 */
#include "game/scenes/Gallery.h"

#include "engine/core/Application.h"
#include "engine/data/Format.h"
#include "engine/data/Resources.h"
#include "engine/data/Type.h"
#include "engine/input/Keys.h"
#include "engine/math/Scalar.h"
#include "game/foundation/RaceTimeUtil.h"

#include <cmath>

using namespace Engine;

ENGINE_TYPE(Gallery, GalleryTurner, GalleryControls, GalleryStripes, GalleryTexts, GalleryMusic)

void Gallery::OnFirstFrame() {
    Turn(0);
}

void Gallery::Turn(int step) {
    const int count = static_cast<int>(pages.size());
    // Adding count keeps a step back from going negative: with 5 pages, page 0 and step -1 give 4.
    // There must be at least one page, and a step back may not be larger than count.
    page = (page + step + count) % count;
    if (shown) shown->Remove();
    shown = Resources::Load<Template>(pages[static_cast<size_t>(page)])->Instantiate(&object());
}

void GalleryTurner::OnClickNext() {
    object().FindInParents<Gallery>()->OnClickNext();
}

void GalleryTurner::OnClickBack() {
    object().FindInParents<Gallery>()->OnClickBack();
}

void GalleryControls::OnFirstFrame() {
    // Each control gets a finger of its own, from 100 on, so that all can be held at once.
    for (int i = 0; i < std::ssize(held); ++i)
        held[static_cast<size_t>(i)]->OnPointerDown({.finger = 100 + i});
    Keys::Press(Key::End);
    Keys::Release(Key::End);
}

void GalleryControls::OnFrame() {
    musicValue->text = Format("{0}", RoundToInt(music->value()));
    effectsValue->text = Format("{0}", RoundToInt(effects->value()));
}

void GalleryStripes::OnCreate() {
    // On the canvas, from its middle: each stripe follows the same line, as far beside it as it is wide.
    constexpr Vector2 corners[] = {{-900, -64}, {-460, -64}, {-220, -44}, {-30, 60},
                                   {160, 210},  {370, 268},  {900, 276}};
    constexpr int count = std::size(corners), steps = 14;
    for (size_t stripe = 0; stripe < stripes.size(); ++stripe) {
        Polyline& line = *stripes[stripe];
        for (int i = 0; i + 1 < count; ++i) {
            const Vector2 a = corners[std::max(i - 1, 0)], b = corners[i], c = corners[i + 1],
                          d = corners[std::min(i + 2, count - 1)];
            for (int step = 0; step < steps; ++step) {
                const float t = static_cast<float>(step) / steps;
                // A Catmull-Rom curve from b at t = 0 to c at t = 1, with a and d for its
                // direction; at both ends of the line the nearest corner stands in for the missing
                // one. t stops at 13/14 because the next piece begins with c, so six pieces give
                // 84 points.
                line.points.push_back(0.5f *
                                      (2.f * b + (c - a) * t + (2.f * a - 5.f * b + 4.f * c - d) * (t * t) +
                                       (3.f * b - a - 3.f * c + d) * (t * t * t)));
            }
        }
        // The offsets need the neighbours where they were before the shift, so they are read from
        // a copy. Stripe 1 stays on the line; stripes 0 and 2 lie one width to either side.
        const std::vector<Vector2> middle = line.points;
        for (size_t i = 0; i < middle.size(); ++i) {
            const Vector2 way = middle[std::min(i + 1, middle.size() - 1)] - middle[i > 0 ? i - 1 : 0];
            line.points[i] +=
                glm::normalize(Vector2(way.y, -way.x)) * line.width * (static_cast<float>(stripe) - 1);
        }
    }
}

void GalleryTexts::OnFirstFrame() {
    list->SetSource(this);
    name->text = "Rider " + RichText::Literal("<size=99>\"Ä & ü\"</size> 漢字 Ж") + " has won";
}

void GalleryTexts::OnFrame() {
    const double time = Application::Current().clock.time;
    Utils::RaceTimeUtil::FormatTimeFast(static_cast<float>(time), clock->text);
    // Fills up once in five seconds: 7 seconds give 1.4 and thus 0.4.
    timer->amount = static_cast<float>(std::fmod(time / 5, 1));
}

CellView& GalleryTexts::GetCellView(GridScroller& scroller, int dataIndex) {
    CellView& view = scroller.TakeCellView(*row);
    view.object().FindInChildren<Text>()->text = Format("{0}. Row of a long list", dataIndex + 1);
    return view;
}

void GalleryMusic::OnFrame() {
    song->text = player->song() ? player->song()->name : "silence";
}
