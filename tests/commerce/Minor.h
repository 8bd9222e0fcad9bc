/*
 * Gives the age service canned answers, Brazil and an age of at most 17, and steps the game until
 * it reports a minor.
 */
#pragma once

#include "framework/BaseGameContext.h"
#include "platform/content/Assets.h"
#include "sdk_bridge/age/GdprApiClient.h"
#include "sdk_bridge/age/MinorRestrictionService.h"
#include "tests/Game.h"

namespace ombrik {

// From now on the player is a minor in Brazil.
inline void MakePlayerAMinor() {
    const auto settings = Assets::Load<AgeGateSettings>("sdk/AgeGate");
    settings->ConsentAnswer = Json::Parse(R"({"country_code": "BR"})");
    settings->AgeSignalsAnswer =
        Json::Parse(R"({"isSuccess": true, "hasUpperBound": true, "upperBound": 17})");
    const auto ages = BaseGameContext::Get<MinorRestrictionService>();
    ages->InitializeAsync().Forget();
    // Nobody awaits the initialisation, so these steps have to finish it before the test goes on.
    ASSERT_TRUE(StepUntil([&] { return ages->IsMinor(); }));
}

}  // namespace ombrik
