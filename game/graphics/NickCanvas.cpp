/*
 * Fades a racer's name in and out and hangs it above him without covering other names. The
 * isWanted flag keeps a repeated call from starting the same fade again. Follow works on a list
 * that its callers share: a name gives way only to those already in it, so the order of calls
 * decides which one rises.
 */
#include "game/graphics/NickCanvas.h"

#include "engine/data/Type.h"
#include "engine/draw/Camera.h"
#include "engine/math/Scalar.h"
#include "engine/motion/Animation.h"
#include "engine/ui/Text.h"

#include <algorithm>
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
    // The first change completes a fade-in that was just stopped, so that the delay begins with
    // the name fully visible.
    Animate(*this)
        .Change(*group, &CanvasGroup::alpha, 1, fadeTime)
        .Wait(delay)
        .Change(*group, &CanvasGroup::alpha, 0, fadeTime);
}

void NickCanvas::Follow(const Vector3& riderPosition, const Camera& camera, std::vector<Rect>& names) {
    const Transform& eye = camera.object().transform;
    Vector3 place = riderPosition + positionOffset;
    const Vector3 seen = glm::inverse(eye.rotation()) * (place - eye.position());
    // At or behind the near plane, dividing by z would give a huge or mirrored spot.
    if (group->alpha > 0 && seen.z > camera.nearPlane) {
        const Vector2 text(playerNameText->renderedSize().x, playerNameText->preferredSize().y);
        const Vector2 size = text * Vector2(object().transform.localScale()) / seen.z;
        Rect spot{0, 0, size.x, size.y};
        spot.SetCentre(Vector2(seen) / seen.z);
        float rise = 0;
        for (const Rect& other : names) {
            // It gives way little by little while they come near each other.
            const float gap = std::max(other.left() - spot.right(), spot.left() - other.right());
            // It is 0 at a gap of half the width. With a width of 0.2 and a gap of 0.05 it is 0.5:
            // half the climb that would clear the other.
            const float share = InverseLerp(spot.width / 2, 0, gap);
            rise = std::max(rise, (other.top() - spot.bottom()) * share);
        }
        spot.y += rise;
        // Times the distance, the rise becomes world metres: 0.02 at 10 m lifts by 0.2.
        place += eye.up() * rise * seen.z;
        names.push_back(spot);
    }
    object().transform.SetPosition(place);
    object().transform.SetRotation(eye.rotation());
}
