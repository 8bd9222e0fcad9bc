#include <string>

#include "platform/content/Asset.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

// A single cell as an asset of its own. Boards don't need any: their cells stand in ScriptableGridData.
class GridData : public Asset {
    DESCRIBED_CLASS(GridData, Asset)

public:
    Ref<SceneObject> PegObject, GearObject;
    std::string CustomGearInformation, CustomPegInformation;
};
DESCRIBE(GridData, PegObject, GearObject, CustomGearInformation, CustomPegInformation)

}  // namespace ombrik
