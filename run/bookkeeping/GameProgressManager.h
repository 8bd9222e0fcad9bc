#pragma once

#include <memory>
#include <vector>

#include "common/utility/Singleton.h"
#include "platform/core/Announcement.h"

namespace ombrik {

class FightDetail;
class IMode;
class ScriptableTroop;

// The fights of the run, the index of the present one, and how many of them are won.
class GameProgressManager : public Singleton<GameProgressManager> {
    DESCRIBED_CLASS(GameProgressManager, Singleton<GameProgressManager>)

public:
    static constexpr float REVIVE_CHANCE_AVAILABILITY = 0.5f;
    static constexpr int REWARD_LEVEL_AVAILABILITY = 3;  // from this level of the campaign on

    Announcement<int> FightIndexChanged;  // with the index of a fight that was won

    // Called when a mode is set, so that the fights exist before the player presses Play.
    void GenerateFight(const IMode& mode);
    void RecalculateFightPower(const IMode& mode);
    void OnStartGame() { SetFightIndex(0); }
    void NoteVictory() { _isFightWon = true; }  // in the present fight, before anybody hears of it
    void OnWinWave();                           // goes to the next fight; the last one stays the present one
    void SetFightIndex(int index);              // limited to the fights of the run
    void IncrementFailCount() { ++_failCount; }
    void Recall(int wonFights, int defeats);  // of a run that goes on

    const std::vector<std::shared_ptr<FightDetail>>& AllFights() const { return _allFights; }
    // Null before there is one.
    const std::shared_ptr<FightDetail>& CurrentFight() const { return _currentFight; }
    int FightCount() const { return static_cast<int>(_allFights.size()); }
    int FightIndex() const { return _fightIndex; }
    int WonFights() const { return _fightIndex + (_isFightWon ? 1 : 0); }
    // From then on nobody can lose the run, though its last chest may still have to be opened.
    bool IsWon() const { return WonFights() >= FightCount(); }
    std::vector<int> AllStructureIndices() const;
    int FailCount() const { return _failCount; }  // defeats in this run
    int Level() const { return _level; }  // the run's level in its chapter; a victory doesn't change it
    double MinimumGearPower() const { return _minimumGearPower; }
    double MaximumGearPower() const { return _maximumGearPower; }
    float GetFightProgress() const;              // 0 to 1
    Ref<ScriptableTroop> HasEliteFight() const;  // the first boss of the run, or null
    bool IsCurrentFightHard() const;             // whether it has a structure

    Ref<SceneObject> CameraTracking() const { return cameraTracking; }  // what the battle camera follows

private:
    Ref<SceneObject> cameraTracking;
    std::vector<std::shared_ptr<FightDetail>> _allFights;
    std::shared_ptr<FightDetail> _currentFight;
    int _fightIndex = 0;
    bool _isFightWon = false;  // the present one: the next one hasn't taken its place yet
    int _failCount = 0;
    int _level = 0;
    double _minimumGearPower = 0, _maximumGearPower = 0;
};

}  // namespace ombrik
