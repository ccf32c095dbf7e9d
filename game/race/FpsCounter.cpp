#include "game/race/FpsCounter.h"

#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Format.h"
#include "engine/data/Type.h"
#include "engine/ui/Text.h"

#include <utility>

using namespace Engine;

ENGINE_TYPE(FpsCounter)

bool FpsCounter::Mean::Add(double value, double time, float& result) {
    sum += value;
    ++count;
    timeLeft -= time;
    if (timeLeft > 0) return false;
    result = static_cast<float>(std::exchange(sum, 0) / std::exchange(count, 0));
    timeLeft += interval;
    return true;
}

void FpsCounter::OnFrame() {
    const double time = Application::Current().clock.unscaledFrameTime;
    if (time <= 0) return;
    const bool isNew = current.Add(1 / time, time, currentFps);
    average.Add(1 / time, time, averageFps);
    if (isNew) object().Find<Text>()->text = Format("{0:0.00}", currentFps);
}
