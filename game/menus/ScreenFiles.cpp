/*
 * Loads screen templates one per frame and starts loading the textures that their settings name,
 * then waits until all of those have settled. A template that cannot be had is skipped.
 */
#include "game/menus/ScreenFiles.h"

#include "engine/core/Application.h"
#include "engine/core/Routine.h"
#include "engine/data/Resources.h"
#include "engine/data/Template.h"
#include "engine/data/TemplatePlan.h"
#include "engine/draw/Texture.h"

using namespace Engine;

namespace {

void ReadPictures(const std::vector<TemplatePlan::Setting>& settings, std::vector<Promise<>>& reading) {
    for (const TemplatePlan::Setting& setting : settings) {
        if (&setting.field->type() == &TypeOf<std::shared_ptr<Texture>>())
            reading.push_back(Resources::LoadSoon<Texture>(setting.text).Then([](const auto&) {}));
        // Records hold settings of their own, so a texture can lie at any depth.
        for (const auto& record : setting.records) ReadPictures(record, reading);
    }
}

}  // namespace

// The list is taken by value, because the coroutine still reads it after its first wait, when the
// caller's own may be gone.
Promise<> ReadScreensAhead(Component& /*listener*/, std::vector<std::string> templates) {
    if (Application::Current().options.isFast) co_return;
    std::vector<Promise<>> reading;
    for (const std::string& path : templates) {
        const auto screen = Resources::Load<Template>(path);
        if (!screen) continue;
        for (const TemplatePlan::Object& object : screen->plan->objects)
            for (const TemplatePlan::Component& component : object.components)
                ReadPictures(component.settings, reading);
        // Leaves the next template to another frame, while textures go on loading.
        co_await NextFrame();
    }
    co_await AllSettled(reading);
}
