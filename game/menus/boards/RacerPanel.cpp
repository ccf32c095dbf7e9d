/*
 * Places one racer's panel above or below the other's and writes his time with the gap between the
 * two.
 */
#include "game/menus/boards/RacerPanel.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Style.h"
#include "engine/data/Type.h"
#include "engine/ui/Plate.h"
#include "engine/ui/Rectangle.h"
#include "game/foundation/RaceTimeUtil.h"

using namespace Engine;
using namespace Utils::RaceTimeUtil;

ENGINE_TYPE(RacerPanel)

void RacerPanel::SetLeading(bool isLeading) {
    constexpr float distance = 228;
    firstStripe->SetActive(isLeading);
    secondStripe->SetActive(!isLeading);
    Rectangle& place = *object().Find<Rectangle>();
    // Only the height changes: the leader stands at 0, the other one at -228.
    place.SetPosition({place.position().x, isLeading ? 0 : -distance});
}

void RacerPanel::SetTime(const std::string& title, std::optional<float> time,
                         std::optional<float> otherTime) {
    titleLabel->text = title;
    timeLabel->text = FormatTime(time, defaultInvalidScoreText, defaultTimeFormat);
    gapLabel->text = FormatTimeDiff(time, otherTime);
    gapNode->SetActive(!gapLabel->text.empty());
    // An empty optional compares as less than any time, so a missing own time gives "lagoon", as
    // do equal times.
    gapNode->Find<Plate>()->colour = Style::ColourOf(time > otherTime ? "red" : "lagoon");
}
