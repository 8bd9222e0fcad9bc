#pragma once

#include <string>

#include "persistence/ServerBaseData.h"
#include "platform/data/DateTime.h"
#include "platform/data/Json.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

class FullScreenInterstitialSaveData : public ServerBaseData {
    DESCRIBED_CLASS(FullScreenInterstitialSaveData, ServerBaseData)

public:
    bool CountsAsPlaying() const override { return false; }
    bool IsWarningShown = false;
    bool IsAdBreakPopUpShown = false;
    bool IsPreFsPopUpShown = false;
    DateTime PreFsPopUpShownTime;
    bool AllConditionsSatisfied = false;  // stays true once it was
    bool NoAdsPurchased = false;
};

// The state of one place where a video is offered.
struct RvPlacementParamsSaveData {
    DESCRIBED_RECORD(RvPlacementParamsSaveData)
    OrderedMap<std::string, Json> Params;
    OrderedMap<std::string, int> Rewards;
};

class RvPlacementsSaveData : public ServerBaseData {
    DESCRIBED_CLASS(RvPlacementsSaveData, ServerBaseData)

public:
    bool CountsAsPlaying() const override { return false; }
    OrderedMap<std::string, RvPlacementParamsSaveData> Placements;
};

DESCRIBED_ENUM(RVStatus, None, Visible, Hidden, Clicked = 4)  // flags

// The state of a video that is offered for a limited time.
struct RVInfo {
    DESCRIBED_RECORD(RVInfo)
    RVStatus Status{};
    int Amount = 0;  // videos left
};

}  // namespace ombrik
