#include "commerce/ads/FullScreenInterstitialService.h"

#include "platform/core/Task.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(FullScreenInterstitialService)

Task<bool> FullScreenInterstitialService::ShowInterstitialAsync(std::string,
                                                                std::function<void(bool)> onCompleted) {
    if (onCompleted) onCompleted(false);
    co_return false;
}

}  // namespace ombrik
