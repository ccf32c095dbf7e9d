#pragma once

#include "engine/core/SceneObject.h"
#include "engine/data/Describe.h"

/// For a ScrollView whose content may have room enough: then it stands still, in the middle if wanted.
class ScrollRectUtil : public Engine::Component {
public:
    bool lockScrollIfContentFits = false;
    bool centerIfContentFits = false;

    void OnCreate() override;
    void OnLateFrame() override { UpdateScrollRect(); }
    void UpdateScrollRect();

    ENGINE_DESCRIBE(ScrollRectUtil, (Engine::Component), lockScrollIfContentFits, centerIfContentFits)

private:
    bool originalHorizontal = false;
    bool originalVertical = false;
};
