#pragma once

#include <memory>
#include <string>
#include <vector>

#include "common/names/TutorialId.h"
#include "platform/content/Asset.h"

namespace ombrik {

class SceneObject;
class Tutorial;

// The lessons of a kind of player, by their templates. An id without one, or whose file is wrong, gets an empty lesson, which
// counts as completed: nothing waits for it, and the log says what is wrong.
class TutorialSystemSO : public Asset {
    DESCRIBED_CLASS(TutorialSystemSO, Asset)

public:
    TutorialSystemSO();
    ~TutorialSystemSO() override;

    std::string FunnelName;  // of the steps that analytics measure
    const std::vector<Ref<Tutorial>>& Tutorials() const { return _lessons; }
    Ref<Tutorial> GetTutorial(TutorialId id) const;
    void Add(Ref<Tutorial> lesson) { _lessons.push_back(lesson); }

protected:
    void OnLoaded() override;

private:
    void Read(const std::string& path);

    std::vector<std::string> _tutorials;
    std::vector<Ref<Tutorial>> _lessons;
    std::vector<std::unique_ptr<SceneObject>> _empty;
};

}  // namespace ombrik
