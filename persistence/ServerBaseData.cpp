/*
 * Passes a save on to OnSave, if that is set, and saves a loaded record once more when its values
 * came from Init.
 */
#include "persistence/ServerBaseData.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ServerBaseData)

void ServerBaseData::Save() {
    if (OnSave) OnSave(*this);
}

void ServerBaseData::OnLoaded() {
    if (_hasBeenInitializedFromDefault) Save();
}

void ServerBaseData::Init() {
    InitFromDefaults();
    _hasBeenInitializedFromDefault = true;
}

const std::string& ServerBaseData::Key() const { return GetType().Name(); }

}  // namespace ombrik
