/*
 * Measures how long it takes to give 50 texts new content and ask for their size, without running
 * any frames.
 */
#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/ui/Text.h"

#include <string>

#include <benchmark/benchmark.h>

using namespace Engine;

namespace {

// Lays out 50 texts of 12 characters that are new in every frame.
void ChangeTexts(benchmark::State& state) {
    Application application;
    std::vector<Text*> texts;
    for (int i = 0; i < 50; ++i) {
        texts.push_back(&SceneObject::Create("text").Add<Text>());
        // Half of the texts take each setting, so both are measured.
        texts.back()->hasEqualDigits = i % 2 == 0;
    }
    int number = 100000;
    for (auto _ : state) {
        for (Text* text : texts) {
            text->text = "Time: " + std::to_string(number);
            benchmark::DoNotOptimize(text->renderedSize());
        }
        // Stays between 100000 and 999999, so the number keeps its six digits.
        number = number % 900000 + 100000;
    }
}
BENCHMARK(ChangeTexts)->Unit(benchmark::kMicrosecond);

}  // namespace
