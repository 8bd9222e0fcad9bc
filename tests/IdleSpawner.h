#pragma once

#include "board/production/GearTroopSpawnerController.h"
#include "platform/content/TemplateReader.h"
#include "platform/data/Describe.h"
#include "platform/data/Json.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

// A gear of troops whose releases are only counted, which is fast.
class IdleSpawner : public GearTroopSpawnerController {
    DESCRIBED_CLASS(IdleSpawner, GearTroopSpawnerController)

public:
    // A template with the numbers of an existing gear.
    static std::unique_ptr<SceneObject> Template(const std::string& gear) {
        return TemplateReader().Read(
            Json::Parse(R"({"use": "board/Spawner", "IdleSpawner": {"gearName": ")" + gear + R"("}})"), gear);
    }

protected:
    void DoSpawnAction() override {}
    void ObjectSpawned(const Ref<SceneObject>&) override {}
};
DESCRIBE(IdleSpawner)

}  // namespace ombrik
