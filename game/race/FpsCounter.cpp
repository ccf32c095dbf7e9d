#include "game/race/FpsCounter.h"

#include "engine/core/Application.h"
#include "engine/data/Format.h"
#include "engine/data/Type.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"

#include <algorithm>

using namespace Engine;

ENGINE_TYPE(FpsCounter)

void FpsCounter::Count::Add(double frameTime, float& fps) {
    time += frameTime;
    ++frames;
    if (time < interval) return;
    fps = static_cast<float>(frames / time);
    time = 0;
    frames = 0;
}

void FpsCounter::OnCreate() {
    constexpr int frames = 150;
    for (int i = 0; i < frames; ++i) graph->points.emplace_back(i - frames / 2, 0);
}

void FpsCounter::OnFrame() {
    constexpr float unitsInSecond = 1000;
    const double frameTime = Application::Current().clock.unscaledFrameTime;
    current.Add(frameTime, currentFps);
    average.Add(frameTime, averageFps);
    label->text = Format("{0:F2}", currentFps);

    auto& points = graph->points;
    for (size_t i = 1; i < points.size(); ++i) points[i - 1].y = points[i].y;
    points.back().y = std::min(static_cast<float>(frameTime) * unitsInSecond, 40.f) - 20;
}
