#pragma once

#include <string>
#include <utility>
#include <vector>

#include "framework/notifications/NotificationEvent.h"
#include "platform/motion/Ease.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Image;
class RectTransform;
class Text;

// Marks a special fight on the bar: one with a structure, or the last one.
class ProgressIndicatorCheckpoint : public Component {
    DESCRIBED_CLASS(ProgressIndicatorCheckpoint, Component)

public:
    void Show(bool isReached, bool isCurrent);

private:
    Ref<Image> _fill;
    Ref<SceneObject> _currentIndicator;
};

// The player's progress in the run. An arrow moves along with the end of the bar, and over the checkpoints.
class ProgressIndicator : public Component {
    DESCRIBED_CLASS(ProgressIndicator, Component)

public:
    void OnCreated() override;
    void OnFirstFrame() override;

private:
    void TransitionStarted(NotificationEventData) { Apply(true); }
    void WaveStarted(NotificationEventData);
    void SpawnCheckpoints();
    void Apply(bool isDelayed);
    void ShowText(const std::string& text);
    void UpdateCheckpoints();
    void SetFill(float fill);
    float XOf(float fill) const;

    Ref<RectTransform> _backgroundImage;
    Ref<Image> _fillImage;
    Ref<Text> _progressText;
    Ref<SceneObject> _hardWaveIndicator;
    Ref<SceneObject> _fillArrow;
    Ref<ProgressIndicatorCheckpoint> _checkpointPrefab, _finalCheckpointPrefab;
    float _progressBarAnimationDelay = 0.5f;
    float _progressBarDuration = 0.2f;
    Easing _progressBarEase = Ease::OutQuad;
    float _fillArrowCheckpointYOffset = 20, _fillArrowFinalCheckpointYOffset = 40;

    std::vector<std::pair<int, Ref<ProgressIndicatorCheckpoint>>> _checkpoints;  // by fight
    float _fillArrowBaseY = 0;
    float _arrowOffset = 0;
    bool _hasHandledFirstWaveStarted = false;
    int _lastAppliedFightIndex = -1;
    Tween _fillTween;
};

}  // namespace ombrik
