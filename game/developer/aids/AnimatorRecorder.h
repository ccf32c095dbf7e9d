#pragma once

#include "engine/data/Describe.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"

#include <deque>

/// Keeps what an Animator has played in the last frames, and lets one go through it frame by frame. The
/// template "Developer/AnimatorRecorder" has its buttons.
class AnimatorRecorder : public Engine::Component {
public:
    static constexpr size_t FrameCount = 500;

    Engine::Ref<Engine::Animator> animator;
    Engine::Ref<Engine::SceneObject> playback;  ///< what is only there while the animator stands still
    Engine::Ref<Engine::Slider> frame;
    Engine::Ref<Engine::Text> pauseLabel;

    void OnFirstFrame() override { SetRecording(true); }
    void OnLateFrame() override;

    void OnClickPause() { SetRecording(!isRecording); }
    void OnClickPrev() { frame->SetValue(frame->value() - 1); }
    void OnClickNext() { frame->SetValue(frame->value() + 1); }
    void OnChangeFrame(float index);

    ENGINE_DESCRIBE(AnimatorRecorder, (Engine::Component), animator, playback, frame, pauseLabel,
                    OnClickPause, OnClickPrev, OnClickNext, OnChangeFrame)

private:
    struct Sample {
        std::string state;
        double normalisedTime;
    };

    void SetRecording(bool isRecording);

    std::deque<Sample> samples;  ///< the oldest first
    bool isRecording = false;
};
