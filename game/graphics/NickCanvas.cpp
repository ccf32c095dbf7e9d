#include "game/graphics/NickCanvas.h"

#include "engine/data/Type.h"
#include "engine/motion/Animation.h"
#include "engine/ui/Text.h"

using namespace Engine;

ENGINE_TYPE(NickCanvas)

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
    Fade(1, 0);
}

void NickCanvas::Hide(double delay) {
    Fade(0, delay);
}

void NickCanvas::Follow(const Vector3& riderPosition) {
    object().transform.SetPosition(riderPosition + positionOffset + Vector3(0, raisedBy, 0));
}

void NickCanvas::Fade(float alpha, double delay) {
    constexpr double seconds = 0.25;
    StopAnimations(group->object());
    Animate(*this).Wait(delay).Change(*group, &CanvasGroup::alpha, alpha, seconds);
}
