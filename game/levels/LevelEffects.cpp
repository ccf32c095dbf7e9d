#include "game/levels/LevelEffects.h"

#include "engine/data/Type.h"
#include "engine/draw/Camera.h"

#include <algorithm>

using Engine::Camera;

ENGINE_TYPE(LevelEffects)

size_t LevelEffects::Find(std::string_view name) const {
    return static_cast<size_t>(std::ranges::find(settings, name, &Setting::variation) - settings.begin());
}

bool LevelEffects::HasVariation(std::string_view name) const {
    return Find(name) < settings.size();
}

void LevelEffects::SetVariation(std::string_view name) {
    current = HasVariation(name) ? Find(name) : 0;
    for (const Setting& setting : settings) setting.sky->SetActive(&setting == &currentSetting());
}

void LevelEffects::OnFrame() {
    if (const Camera* camera = Camera::Main())
        currentSetting().sky->transform.SetPosition(camera->object().transform.position());
}
