#pragma once

#include "sdk_bridge/IGrindleBackend.h"

namespace ombrik {

// Plays the game without a publisher: everything comes from files and local settings. Remote items are the
// members of "sdk/remote_items.json" among the assets, by the name of the record class.
class LocalGrindleBackend : public IGrindleBackend {
public:
    void Initialize(std::function<void(GrindleInitCallbackResult)> onFinished) override;
    void OnGameInteractable() override {}
    const Json* FindRemoteItem(std::string_view className) const override;

private:
    Json _remoteItems;
};

}  // namespace ombrik
