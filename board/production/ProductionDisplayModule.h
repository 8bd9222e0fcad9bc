#pragma once

#include <optional>
#include <string>
#include <vector>

#include "board/gear/AGearModule.h"
#include "board/production/GearSpawnerReferenceContainer.h"
#include "platform/core/Ref.h"
#include "platform/draw/Material.h"

namespace ombrik {

class GearSpawnerController;
struct GearChain;

// What a spawner shows: in combat how full it is, in the shop how often it would release, and whether its
// chain produces too little.
class ProductionDisplayModule : public AGearModule {
public:
    ProductionDisplayModule(GearSpawnerController& spawner, Vec2 fillRemap);

    void OpenInShop();
    void CloseAfterShop();
    void Hide();

    // Both values are releases per second.
    void ShowProduction(float oldValue, float newValue, const std::string& text);
    void ShowForecast(std::optional<float> production, const std::string& text);
    bool ShowsForecast() const { return _showsForecast; }
    void RefreshLowProductionVisuals();
    void ApplyPowerLoadRotationSpeed();
    static bool IsLowProductionWarningOn();

    float CurrentFillValue() const { return _fillValue; }  // follows its target
    void UpdateFill(float target, bool isLocked);
    void EmptyFill() { _fillValue = 0; }
    // Copies of the icon that fill up together with the first one.
    void SetFillSpriteInstances(std::vector<Ref<SpriteRenderer>> sprites);

private:
    void PlayProductionChangeFeedback(float oldValue, float newValue);
    void UpdateProductionDisplayHighlight();
    static float ComputePowerLoadSpeed(const GearChain& chain);
    static float ComputeMinRotationSpeedMultiplier(GearChain& chain);
    static void ApplyChainRotationSpeed(GearChain& chain, float speedMultiplier);
    void ShowFill();

    GearSpawnerController& _spawner;
    const Ref<GearSpawnerReferenceContainer> _parts;
    const Color _textColor;
    bool _wasLowProduction = false;
    bool _showsForecast = false;
    bool _shownOnBoardAtLastUpdate = false;
    float _shownNumber = 0;
    float _fillValue = 0;
    float _shownFillValue = -1;
    MaterialProperties _fillProperties;
    std::vector<Ref<SpriteRenderer>> _fillSpriteInstances;
};

}  // namespace ombrik
