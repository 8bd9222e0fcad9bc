#pragma once

#include <memory>
#include <string>
#include <vector>

#include "common/names/TutorialId.h"
#include "platform/content/Asset.h"

namespace ombrik {

class SceneObject;
class Tutorial;

// The lessons for a kind of player, by their templates. If a template is missing or wrong, that is logged,
// and the lesson is replaced by an empty one that counts as completed, so that nothing waits for it.
class TutorialSystemSO : public Asset {
    DESCRIBED_CLASS(TutorialSystemSO, Asset)

public:
    TutorialSystemSO();
    ~TutorialSystemSO() override;

    std::string FunnelName;  // for the lessons' steps in analytics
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
