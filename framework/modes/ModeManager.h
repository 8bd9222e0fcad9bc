#pragma once

#include <vector>

#include "common/utility/Singleton.h"
#include "framework/modes/Mode.h"

namespace ombrik {

// Holds the modes of the main scene and switches between them. It enters the first one when it is created.
class ModeManager : public Singleton<ModeManager> {
    DESCRIBED_CLASS(ModeManager, Singleton<ModeManager>)

public:
    // Leaves the current mode, also when it is the same one. One that the scene doesn't have is an error in the log, and
    // then none is active.
    void ChangeMode(const Type& mode);
    template <class T>
    static void ChangeTo() {
        Instance()->ChangeMode(T::StaticType());
    }
    Ref<Mode> CurrentMode() const { return _currentMode; }
    void AddMode(const Ref<Mode>& mode);  // one that the scene doesn't have from the start

    void OnCreated() override;

private:
    std::vector<Ref<Mode>> _modes;
    Ref<Mode> _initialMode;
    Ref<Mode> _currentMode;
};

}  // namespace ombrik
