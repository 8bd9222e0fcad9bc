/*
 * Tracks how far the player has come through the fights of a run. GenerateFight takes the list
 * from the mode and starts at the first fight; after that, changes of the index go through
 * SetFightIndex, which keeps the index, the present fight and the victory flag in step.
 */
#include "run/bookkeeping/GameProgressManager.h"

#include <algorithm>

#include "items/definitions/ScriptableTroop.h"
#include "platform/data/Describe.h"
#include "run/generation/FightDetail.h"
#include "run/rules/IMode.h"

namespace ombrik {

DESCRIBE(GameProgressManager, cameraTracking)

void GameProgressManager::GenerateFight(const IMode& mode) {
    _failCount = 0;
    _level = mode.GetChapterLevel();
    _allFights = mode.TryGetModuleOfType<IFightModeModule>()->GetAllFights();
    _fightIndex = 0;
    _isFightWon = false;
    _currentFight = _allFights.empty() ? nullptr : _allFights.front();
    RecalculateFightPower(mode);
}

void GameProgressManager::RecalculateFightPower(const IMode& mode) {
    const auto range = mode.TryGetModuleOfType<IFightModeModule>()->CalculateWavesPower(mode, _allFights);
    _minimumGearPower = range.Minimum;
    _maximumGearPower = range.Maximum;
}

void GameProgressManager::OnWinWave() {
    // Noted before the test, since it counts towards IsWon: after fight 9 of fights 0 to 9, ten
    // are won and the index stays.
    NoteVictory();
    if (IsWon()) return;
    const int won = _fightIndex;
    // This also clears the victory flag, so the number of wins stays the same: index 3 and won
    // makes 4, and so does index 4 and not yet won.
    SetFightIndex(won + 1);
    // Listeners get the index of the won fight, while FightIndex already gives the next one.
    FightIndexChanged.Raise(won);
}

void GameProgressManager::Recall(int wonFights, int defeats) {
    // Of 10 fights, 4 wins resume at index 4, not yet won. 10 wins are limited to index 9, which
    // is then marked as won.
    SetFightIndex(std::min(wonFights, FightCount() - 1));
    _isFightWon = wonFights > _fightIndex;
    _failCount = defeats;
}

void GameProgressManager::SetFightIndex(int index) {
    if (_allFights.empty()) {
        Log::Warning("[GameProgressManager] SetFightIndex called but AllFights is null or empty.", this);
        return;
    }
    const int last = FightCount() - 1;
    if (index < 0 || index > last) {
        Log::Warning(Format("[GameProgressManager] SetFightIndex index {0} out of range [0, {1}]. Clamping.",
                            index, last),
                     this);
    }
    _fightIndex = std::clamp(index, 0, last);
    _isFightWon = false;
    _currentFight = _allFights[_fightIndex];
}

std::vector<int> GameProgressManager::AllStructureIndices() const {
    std::vector<int> indices;
    for (int i = 0; i < FightCount(); ++i) {
        if (_allFights[i]->HasStructure()) indices.push_back(i);
    }
    return indices;
}

float GameProgressManager::GetFightProgress() const {
    // Counts the fights before the present one, so the last of 10 gives 0.9, even once it is won.
    return _allFights.empty() ? 1 : static_cast<float>(_fightIndex) / static_cast<float>(FightCount());
}

Ref<ScriptableTroop> GameProgressManager::HasEliteFight() const {
    for (const auto& fight : _allFights) {
        if (fight->HasBoss()) return fight->Structure;
    }
    return nullptr;
}

bool GameProgressManager::IsCurrentFightHard() const {
    return _currentFight && _currentFight->HasStructure();
}

}  // namespace ombrik
