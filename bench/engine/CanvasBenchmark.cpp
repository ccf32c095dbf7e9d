/*
 * Measures the time and the memory allocations of a frame with a grid of 300 buttons. The global
 * operator new is replaced by one that counts, and the benchmark reports the growth of that count
 * per iteration.
 */
#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Text.h"

#include <atomic>
#include <cstdlib>
#include <new>

#include <benchmark/benchmark.h>

using namespace Engine;

namespace {

// Atomic because any thread of the program may allocate.
std::atomic<size_t> allocations = 0;

}  // namespace

// Replaces the operator for the whole program, so it has to stand outside the unnamed namespace.
// The default new[] comes through here as well.
[[gnu::noinline]] void* operator new(size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
// Memory from malloc has to go back through free, so both forms of delete are replaced along with
// new.
[[gnu::noinline]] void operator delete(void* memory) noexcept {
    std::free(memory);
}
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}

namespace {

// A frame of a screen with 300 labelled buttons, of which some change their texts, with all that the canvas
// does besides drawing.
void ShowFullScreen(benchmark::State& state) {
    Application application;
    Canvas& canvas = SceneObject::Create("canvas").Add<Canvas>();
    SceneObject& grid = SceneObject::Create("grid", &canvas.object());
    grid.Add<Rectangle>().SetMargin(20);
    grid.Add<GridLayout>().cellSize = {60, 40};
    std::vector<Text*> texts;
    for (int i = 0; i < 300; ++i) {
        SceneObject& button = Resources::Load<Template>("Interface/Button")->Instantiate(&grid);
        texts.push_back(button.FindInChildren<Text>());
        texts.back()->text = "Button " + std::to_string(i);
    }
    std::vector<DrawCall> calls;
    int frame = 0;
    const auto show = [&] {
        // Changes the first texts only, none or 50 of the 300.
        for (size_t i = 0; i < static_cast<size_t>(state.range(0)); ++i)
            texts[i]->text = "Value " + std::to_string(100000 + frame);
        ++frame;
        application.RunFrame();
        // Keeps the capacity, so that the list itself soon stops allocating.
        calls.clear();
        canvas.Collect(*canvas.viewer(), calls);
    };
    // Frames before the count begins, so that first-time work is left out.
    for (int i = 0; i < 3; ++i) show();
    const size_t before = allocations;
    for (auto _ : state) show();
    state.counters["allocations"] =
        benchmark::Counter(static_cast<double>(allocations - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(ShowFullScreen)->ArgName("changing texts")->Arg(0)->Arg(50)->Unit(benchmark::kMicrosecond);

}  // namespace
