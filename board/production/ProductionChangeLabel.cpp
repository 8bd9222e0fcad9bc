/*
 * Shows a change in production as a signed number, either until further notice with Keep or as a
 * short pop that fades with Show. Both first end the running sequence, whose later steps would
 * otherwise scale, fade or hide the new number. Without a text, the methods that show or hide do
 * nothing.
 */
#include "board/production/ProductionChangeLabel.h"

#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/draw/WorldText.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(ProductionChangeLabel, (_text, Optional), _increaseColor, _decreaseColor, _popDelay, _popDuration,
         _popEase, _fadeDelay, _fadeDuration)

void ProductionChangeLabel::OnCreated() {
    // Read before Hide, which already writes this scale back.
    if (_text) _restScale = _text->Owner()->LocalScale();
    Hide();
}

void ProductionChangeLabel::Hide() {
    if (!_text) return;
    _text->Owner()->SetActive(false);
    _text->Owner()->SetLocalScale(_restScale);
    _text->SetAlpha(1);
}

void ProductionChangeLabel::Keep(float change) {
    if (!_text) return;
    _sequence.Kill();
    Hide();
    // Rounded before the colour is chosen, so that it fits the two decimals shown: 0.004 becomes 0
    // and gets the neutral colour.
    const float shown = Round(change * 100) / 100;
    _text->SetColor(shown > 0 ? _increaseColor : shown < 0 ? _decreaseColor : Color());
    _text->SetText(Format("{0:+0.00;-0.00}", shown));
    _text->Owner()->SetActive(true);
}

void ProductionChangeLabel::Show(float change) {
    if (!_text) return;
    _sequence.Kill();
    _text->SetColor(change > 0 ? _increaseColor : _decreaseColor);
    _text->SetText(Format("{0:+0.00;-0.00}", change));
    const auto object = _text->Owner();
    // Scaled to nothing before it is activated, so the text stays unseen through _popDelay.
    object->SetLocalScale({0, 0, 0});
    object->SetActive(true);
    TweenSequence sequence;
    sequence.AppendInterval(_popDelay);
    sequence.Append(Tween::Scale(object, _restScale, _popDuration).SetEase(_popEase));
    sequence.AppendInterval(_fadeDelay);
    sequence.Append(Tween::Fade(_text, 0, _fadeDuration));
    // Hide also restores the scale and the opacity that the fade took away.
    sequence.OnComplete([this] { Hide(); }).BindTo(this);
    _sequence = sequence;
}

}  // namespace ombrik
