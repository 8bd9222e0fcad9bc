/*
 * Lists the kinds of offers. None has an explicit number, so a member inserted in the middle would
 * shift the values of those after it.
 */
#pragma once

#include "platform/data/Enumeration.h"

namespace ombrik {

DESCRIBED_ENUM(OfferType, None, BlessingsPackage, GearPack1, GearPack2, TroopOffer, StarterPack, RankPack1,
               RankPack2, RankPack3, SummonPack1, SummonPack2, SummonPack3, ChainedOffer, STARTER_SHADE,
               STARTER_JIRO, SPEED_X2, RANK_PYRAMID_1, RANK_PYRAMID_2, RANK_PYRAMID_3, SUMMON_PYRAMID_1,
               SUMMON_PYRAMID_2, SUMMON_PYRAMID_3, CUSTOMIZABLE_OFFER, FUND_PREMIUM_TRACK,
               MAIN_BATTLE_PASS_PREMIUM_TRACK)

}  // namespace ombrik
