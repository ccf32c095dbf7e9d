/*
 * Stacks messages that slide down as new ones arrive and vanish with age. AddMessage appends an
 * entry and lifts the whole stack by one stride; OnFrame drops the expired, lets the lift run out
 * and places the rest from the newest downwards.
 */
#include "game/race/HUDEventLog.h"

#include "engine/core/Application.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/data/Type.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Text.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(HUDEventLog)

namespace {

constexpr double lifeTime = 6;  // seconds
constexpr float stride = 60;    // from message to message, in canvas units

}  // namespace

void HUDEventLog::AddMessage(const std::string& text) {
    SceneObject& entry = Resources::Load<Template>("HUD/HUDEventLogEntry")->Instantiate(anchor);
    entry.FindInChildren<Text>()->text = text;
    events.push_back({entry, Application::Current().clock.realTime()});
    slideOffset += stride;
}

void HUDEventLog::OnFrame() {
    constexpr float slideSpeed = 4 * stride;  // units in a second
    const Clock& clock = Application::Current().clock;
    const auto timeLeft = [&](const Entry& entry) { return entry.bornTime + lifeTime - clock.realTime(); };
    std::erase_if(events, [&](const Entry& entry) {
        if (timeLeft(entry) >= 0) return false;
        entry.object->Remove();
        return true;
    });
    slideOffset = std::max(0.f, slideOffset - slideSpeed * static_cast<float>(clock.frameTime));
    // One stride too many, as the loop subtracts before it places. Just after a message the offset
    // is 60: the new one stands at 60 and the one before still at 0, and they sink to 0 and -60
    // within a quarter of a second.
    float height = slideOffset + stride;
    for (auto entry = events.rbegin(); entry != events.rend(); ++entry) {
        entry->object->Find<Rectangle>()->SetPosition({0, height -= stride});
        // Full until half a second is left; at 0.25 s the alpha is 0.5.
        entry->object->Find<CanvasGroup>()->alpha =
            static_cast<float>(std::clamp(2 * timeLeft(*entry), 0.0, 1.0));
    }
}
