#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "liveops/offers/IFeature.h"

namespace ombrik::Tesker {

// Shows triggered features one after the other. A feature's view ends its turn by the status "Closed".
class FeatureQueue {
public:
    using Show = std::function<void(const std::shared_ptr<IFeature>&)>;

    void Initialize(const std::vector<std::shared_ptr<IFeature>>& features, Show show);
    void OnClose();
    void Dispose();

private:
    void OnStatusChanged(const std::string& status, const std::shared_ptr<IFeature>& feature);
    void Enqueue(const std::shared_ptr<IFeature>& feature);
    void ShowNext();

    std::deque<std::shared_ptr<IFeature>> _waiting;
    bool _isDisplayed = false;
    Show _show;
    std::vector<ScopedConnection> _connections;
};

}  // namespace ombrik::Tesker
