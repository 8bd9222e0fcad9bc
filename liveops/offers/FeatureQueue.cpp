/*
 * Passes triggered features to the show function in the order in which they were triggered.
 * Control comes through StatusChanged: Triggered puts a feature in the queue, while Closed or
 * InvalidData calls for the next one. Initialize has to come first, because Enqueue refuses
 * features as long as there is no show function.
 */
#include "liveops/offers/FeatureQueue.h"

#include "platform/core/Log.h"

namespace ombrik::Tesker {

void FeatureQueue::Initialize(const std::vector<std::shared_ptr<IFeature>>& features, Show show) {
    _show = std::move(show);
    // A copy, since handling a status in the loop can run the show function, which may change the
    // caller's list.
    const auto all = features;
    for (const auto& feature : all) {
        _connections.push_back(feature->StatusChanged.Add(
            [this](auto status, auto changed) { OnStatusChanged(status, changed); }));
        OnStatusChanged(feature->Status(), feature);
    }
}

void FeatureQueue::OnStatusChanged(const std::string& status, const std::shared_ptr<IFeature>& feature) {
    if (status == FeatureStatus::InvalidData || status == FeatureStatus::Closed) OnClose();
    if (status == FeatureStatus::Triggered) Enqueue(feature);
}

void FeatureQueue::OnClose() {
    _isDisplayed = false;
    ShowNext();
}

void FeatureQueue::Enqueue(const std::shared_ptr<IFeature>& feature) {
    if (!_show) {
        Log::Error(
            "There are no available methods to show a feature. Please set a method to show features before "
            "triggering "
            "them.");
        return;
    }
    _waiting.push_back(feature);
    if (_isDisplayed)
        feature->SetStatus(FeatureStatus::InQueue);
    else
        ShowNext();
}

void FeatureQueue::ShowNext() {
    // Removes invalid features, because nobody would be told when they are closed.
    std::erase_if(_waiting,
                  [](const auto& feature) { return feature->Status() == FeatureStatus::InvalidData; });
    _isDisplayed = !_waiting.empty();
    if (!_isDisplayed || !_show) return;
    const auto feature = _waiting.front();
    // Taken out before the view opens, with _isDisplayed already true, so that a feature triggered
    // meanwhile waits.
    _waiting.pop_front();
    const bool isShown = Guarded("The offer " + feature->Id, [&] { _show(feature); });
    // A feature that could not be shown gets Closed, which leads back here through
    // OnStatusChanged.
    feature->SetStatus(isShown ? FeatureStatus::Shown : FeatureStatus::Closed);
}

void FeatureQueue::Dispose() {
    _waiting.clear();
    _connections.clear();
}

}  // namespace ombrik::Tesker
