/*
 * Awaits the items one after another and keeps the active one in a member, through which Update
 * passes the frames on. An item goes through Initialize, PreAction, StartAsync and PostAction; a
 * caught error skips what is left of these, but not the disposal. At the end the starter's
 * callback runs first, then the one given at construction.
 */
#include "framework/sequences/SequenceRunner.h"

#include <algorithm>

#include "platform/core/Log.h"

namespace ombrik {

SequenceRunner::SequenceRunner(std::vector<std::shared_ptr<SequenceItem>> items, std::string name,
                               std::function<void()> onSequenceFinished)
    : _sequenceItems(std::move(items)),
      _name(std::move(name)),
      _onSequenceFinished(std::move(onSequenceFinished)) {}

Task<> SequenceRunner::StartSequenceAsync(std::function<void(SequenceRunner&)> cleanFinishedRunner,
                                          CancellationToken token) {
    const auto self = shared_from_this();  // keeps this object, since its owner may release it
    // One null refuses the whole list before any step has begun; both callbacks still run.
    if (std::ranges::find(_sequenceItems, nullptr) != _sequenceItems.end()) {
        Log::Error("Error in sequence runner: " + _name + ".\nOne of the sequence items is null");
    } else {
        for (const auto& item : _sequenceItems) {
            // A cancelled step is caught below like a failed one, so it is this check that ends
            // the loop.
            if (token.IsCancelled()) break;
            _currentActiveItem = item;
            try {
                item->Initialize(token);
                PreAction();
                co_await item->StartAsync();
                PostAction();
            } catch (const CancelledError&) {
                Log::Information("Canceled sequence: " + _name + "/" + item->Name());
            } catch (const std::exception& error) {
                Log::Error("Error: " + _name + "/" + item->Name() + ".\n" + error.what());
            }
            DisposeCurrentItem();
        }
    }
    if (cleanFinishedRunner) cleanFinishedRunner(*this);
    if (_onSequenceFinished) _onSequenceFinished();
}

void SequenceRunner::DisposeCurrentItem() {
    // Cleared first, so that no item counts as active any more, even if Dispose throws.
    const auto item = std::exchange(_currentActiveItem, nullptr);
    if (!item) return;
    try {
        item->Dispose();
    } catch (const std::exception& error) {
        Log::Error("Failed to dispose sequence item: " + item->Name() + ".\n" + error.what());
    }
}

void SequenceRunner::Update(float deltaTime) {
    // The local copy keeps the item alive if its own update ends the step.
    if (const auto item = _currentActiveItem) item->Update(deltaTime);
}

}  // namespace ombrik
