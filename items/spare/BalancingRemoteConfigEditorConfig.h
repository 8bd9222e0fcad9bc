#pragma once

#include "platform/system/Preferences.h"

namespace ombrik {

// For authors' tools: whether to use the packaged tables alone, without the remote ones. The game ignores it.
struct BalancingRemoteConfigEditorConfig {
    static bool ShouldUseDefaultBalancingConfig() { return Preferences::GetInt(Key) == 1; }
    static void SetShouldUseDefaultBalancingConfig(bool value) { Preferences::SetInt(Key, value); }

private:
    static constexpr const char* Key = "EditorPref_ShouldUseDefaultBalancingConfig";
};

}  // namespace ombrik
