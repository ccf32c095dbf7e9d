/*
 * Fills the podium page from the race's results: names, riders and the restart button, with two
 * glowing suns behind. Initialize returns the podium's own promise, which the menu waits for
 * before it counts as loaded.
 */
#include "game/career/EndRacePodiumPage.h"

#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "engine/motion/Animation.h"
#include "game/career/EndRaceMenu.h"
#include "game/menus/MenuTransition.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(EndRacePodiumPage)

Promise<> EndRacePodiumPage::Initialize(const CareerMode& mode, int placement,
                                        const UserTrackResult& results) {
    trackName->text = mode.levelMeta->name;
    // Places count from 0, so the winner gets no restart button here.
    restartButton->SetActive(placement > 0);
    Shine();
    // Never more than there are racers or labels. Two racers with three labels fill two, and the
    // third label's parent is hidden below; against a boss one is left.
    const size_t count = std::min(results.players.size(), mode.isBoss ? 1 : nameLabels.size());
    std::vector<WinnersPodium::Rider> riders;
    for (size_t i = 0; i < nameLabels.size(); ++i) {
        nameLabels[i]->object().parent()->SetActive(i < count);
        if (i >= count) continue;
        const UserTrackResult::Player& racer = results.players[i];
        const bool isOwn = racer.type == UserTrackResult::PlayerType::Player;
        nameLabels[i]->text = racer.username;
        nameLabels[i]->colour = Style::ColourOf(isOwn ? "sun" : "chalk");
        riders.push_back(racer.equipment.rider);
    }
    return podium->Show(riders);
}

Routine EndRacePodiumPage::ShowTutorialDelayed(float delayTime, std::function<void()> action) {
    const Ref<CanvasGroup> group = object().FindInParents<EndRaceMenu>()->canvasGroup;
    // Blocked before the first wait, so no press gets through during the transition or the delay.
    group->isInteractable = false;
    co_await Until([] { return !MenuTransition::isTransitioning(); });
    co_await Seconds(delayTime);
    group->isInteractable = true;
    action();
}

// Two suns rise behind the winner, then they breathe and turn for ever.
void EndRacePodiumPage::Shine() {
    struct Sun {
        Picture& picture;
        double breath, turn, flicker;  // seconds
        float opacity;                 // at its strongest
    };
    constexpr double rise = 5;  // seconds
    for (const Sun& sun : {Sun{*sunGlowBig, 2, 15, 4, 0.6f}, Sun{*sunGlowSmall, 2.5, 25, 3, 1}}) {
        SceneObject& object = sun.picture.object();
        // The callback runs after the loop has ended, so it takes its own copy of the sun. The
        // breathing starts only once the rise has reached full size, as both change the same
        // scale.
        Animate(*this).Unscaled().Scale(object, {0, 1}, rise, Ease::QuadOut).Call([this, &object, sun] {
            Animate(*this).Unscaled().Scale(object, 0.8f, sun.breath, Ease::SineInOut).Swing();
        });
        Animate(*this).Unscaled().Turn(object, {0, 0, 360}, sun.turn).Repeat();
        const Colour strong = sun.picture.colour.WithOpacity(sun.opacity);
        Animate(*this).Unscaled().Change(sun.picture, &Picture::colour, strong, sun.flicker).Swing();
    }
}
