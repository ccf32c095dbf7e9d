#pragma once

#include "engine/ui/Picture.h"
#include "engine/ui/Text.h"

/// One of several boards, in the column of "Board/Tabs": a picture, its name and a note below it.
class BoardTab : public Engine::Component {
public:
    Engine::Ref<Engine::Picture> picture;
    Engine::Ref<Engine::Text> label, note;

    ENGINE_DESCRIBE(BoardTab, (Engine::Component), picture, label, note)
};
