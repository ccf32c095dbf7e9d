/*
 * Records the animator's state and time after each frame; pausing freezes it and hands control to
 * the slider, which plays single samples again.
 */
#include "game/developer/aids/AnimatorRecorder.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Type.h"

using namespace Engine;

ENGINE_TYPE(AnimatorRecorder)

void AnimatorRecorder::SetRecording(bool shouldRecord) {
    isRecording = shouldRecord;
    animator->speed = isRecording ? 1.0f : 0.0f;
    playback->SetActive(!isRecording);
    pauseLabel->text = isRecording ? "PAUSE" : "PLAY";
    if (isRecording || samples.empty()) return;
    // With 500 samples the slider ends at 499, the index of the newest.
    frame->most = static_cast<float>(samples.size() - 1);
    frame->SetValue(frame->most);
}

void AnimatorRecorder::OnLateFrame() {
    if (!isRecording) return;
    // Drops the oldest sample to keep the limit.
    if (samples.size() == FrameCount) samples.pop_front();
    samples.push_back({animator->currentState(), animator->normalisedTime()});
}

void AnimatorRecorder::OnChangeFrame(float index) {
    const Sample& sample = samples.at(static_cast<size_t>(index));
    animator->Play(sample.state, sample.normalisedTime);
    animator->Update(0);
}
