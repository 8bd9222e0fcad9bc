#pragma once

#include "platform/data/Enumeration.h"

namespace ombrik {

// How an offer of the shop between two fights is paid.
DESCRIBED_ENUM(PaymentMode, Coins, Diamonds, RewardedVideo, Free)

}  // namespace ombrik
