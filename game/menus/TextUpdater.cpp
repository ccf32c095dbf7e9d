/*
 * Copies newText into the labels only when SetTexts() is called; a changed newText alone shows
 * nothing.
 */
#include "game/menus/TextUpdater.h"

#include "engine/data/Type.h"
#include "engine/ui/Text.h"

ENGINE_TYPE(TextUpdater)

void TextUpdater::SetTexts() {
    object().ForEach<Engine::Text>([this](Engine::Text& label) { label.text = newText; }, true);
}
