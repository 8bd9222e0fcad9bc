/*
 * Looks up how many coins a gear pays, and hands payouts to the run with the gear's place on the
 * screen, or a zero point without a camera.
 */
#include "board/pieces/CoinPayout.h"

#include "board/gear/GearController.h"
#include "items/balancing/DataProvider.h"
#include "platform/draw/Camera.h"

namespace ombrik {

int CoinPayoutOf(ItemNames gear) { return GetDataProvider()->Gears().Get<CoinComponent>(gear).CoinPayout; }

void PayCoins(const GearController& gear, int amount, ItemNames item, CoinSource source) {
    const auto camera = Camera::Main();
    const Vec3 point = camera ? camera->WorldToScreen(gear.Position()) : Vec3{};
    IRun::Current()->CollectExtraCoins(Vec2::Of(point), amount, item, source);
}

}  // namespace ombrik
