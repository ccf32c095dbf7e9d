/*
 * Hands the unscaled time of each frame to two counters and a graph, and writes the short average
 * as text.
 */
#include "game/race/FpsCounter.h"

#include "engine/core/Application.h"
#include "engine/data/Format.h"
#include "engine/data/Type.h"
#include "engine/ui/Text.h"
#include "game/race/UIGraph.h"

using namespace Engine;

ENGINE_TYPE(FpsCounter)

void FpsCounter::Count::Add(double frameTime, float& fps) {
    time += frameTime;
    ++frames;
    if (time < interval) return;
    // Divides by the time really gathered, not by interval: 31 frames in 0.51 seconds give about
    // 60.8.
    fps = static_cast<float>(frames / time);
    time = 0;
    frames = 0;
}

void FpsCounter::OnFrame() {
    const double frameTime = Application::Current().clock.unscaledFrameTime;
    current.Add(frameTime, currentFps);
    average.Add(frameTime, averageFps);
    label->text = Format("{0:F2}", currentFps);
    graph->Add(static_cast<float>(frameTime));
}
