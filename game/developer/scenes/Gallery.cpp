/*
 * Runs a gallery of sample screens: Gallery keeps one page alive at a time, and the other
 * components drive its buttons and the samples of controls, texts and music. A page is created
 * below the gallery's object, which is how GalleryTurner finds the gallery among its parents.
 */
#include "game/developer/scenes/Gallery.h"

#include "engine/core/Application.h"
#include "engine/data/Format.h"
#include "engine/data/Resources.h"
#include "engine/data/Type.h"
#include "engine/input/Keys.h"
#include "engine/math/Scalar.h"
#include "game/foundation/RaceTimeUtil.h"
#include "game/menus/VideoPopup.h"

#include <cmath>

using namespace Engine;

ENGINE_TYPE(Gallery, GalleryTurner, GalleryControls, GalleryTexts, GalleryMusic)

void Gallery::OnFirstFrame() {
    Turn(0);
}

void Gallery::Turn(int step) {
    const int count = static_cast<int>(pages.size());
    // Adding count keeps the sum from going below 0: back from page 0 of 5 gives (0 - 1 + 5) % 5 =
    // 4. There must be at least one page.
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
    for (int i = 0; i < std::ssize(held); ++i)
        held[static_cast<size_t>(i)]->OnPointerDown({.finger = 100 + i});
    Keys::Press(Key::End);
    Keys::Release(Key::End);
}

void GalleryControls::OnFrame() {
    musicValue->text = Format("{0}", RoundToInt(music->value()));
    effectsValue->text = Format("{0}", RoundToInt(effects->value()));
}

void GalleryTexts::OnFirstFrame() {
    list->SetSource(this);
    name->text = "Rider " + RichText::Literal("<size=99>\"Ä & ü\"</size> 漢字 Ж") + " has won";
}

void GalleryTexts::OnFrame() {
    const double time = Application::Current().clock.time;
    Utils::RaceTimeUtil::FormatTimeFast(static_cast<float>(time), clock->text);
    // Fills once in five seconds: at 12 seconds, 2.4 leaves 0.4.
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

void GalleryMusic::OnClickVideo() {
    // The music stops first, so that it doesn't play on under the video.
    player->Stop();
    VideoPopup::Open()->Init("racing", "Four tracks in a quarter of a minute");
}
