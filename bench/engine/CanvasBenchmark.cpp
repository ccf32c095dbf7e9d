#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Slab.h"

#include <benchmark/benchmark.h>

using namespace Engine;

namespace {

// A frame of a screen with 300 buttons, with all that the canvas does besides what the graphics card gets.
void ShowFullScreen(benchmark::State& state) {
    Application application;
    Canvas& canvas = SceneObject::Create("canvas").Add<Canvas>();
    SceneObject& grid = SceneObject::Create("grid", &canvas.object());
    grid.Add<Rectangle>().SetMargin(20);
    grid.Add<GridLayout>().cellSize = {60, 40};
    for (int i = 0; i < 300; ++i) {
        SceneObject& button = SceneObject::Create("button", &grid);
        button.Add<Rectangle>();
        button.Add<Button>();
        button.Add<Slab>();
    }
    std::vector<DrawCall> calls;
    for (auto _ : state) {
        application.RunFrame();
        calls.clear();
        canvas.Collect(*canvas.viewer(), calls);
    }
}
BENCHMARK(ShowFullScreen)->Unit(benchmark::kMicrosecond);

}  // namespace
