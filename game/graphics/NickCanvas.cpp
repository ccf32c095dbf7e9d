#include "game/graphics/NickCanvas.h"

#include "engine/data/Type.h"
#include "engine/motion/Animation.h"
#include "engine/ui/Text.h"

#include <utility>

using namespace Engine;

ENGINE_TYPE(NickCanvas)

namespace {

constexpr double fadeTime = 0.25;  // seconds

}  // namespace

void NickCanvas::Init(const std::string& name, bool isLocalPlayer) {
    playerNameText->text = name;
    playerNameText->colour = isLocalPlayer ? playerNameColor : opponentNameColor;
    Show();
}

void NickCanvas::InitVersusOpponent(const std::string& name) {
    playerNameText->text = name;
    Show();
}

void NickCanvas::Show() {
    if (std::exchange(isWanted, true)) return;
    StopAnimations(group->object());
    Animate(*this).Change(*group, &CanvasGroup::alpha, 1, fadeTime);
}

void NickCanvas::Hide(double delay) {
    if (!std::exchange(isWanted, false)) return;
    StopAnimations(group->object());
    Animate(*this)
        .Change(*group, &CanvasGroup::alpha, 1, fadeTime)
        .Wait(delay)
        .Change(*group, &CanvasGroup::alpha, 0, fadeTime);
}

void NickCanvas::Follow(const Vector3& riderPosition) {
    object().transform.SetPosition(riderPosition + positionOffset + Vector3(0, raisedBy, 0));
}
