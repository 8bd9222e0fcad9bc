#pragma once

#include "board/production/GearSpawnerController.h"
#include "platform/content/TemplateReader.h"
#include "platform/data/Describe.h"
#include "platform/data/Json.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

// A spawner whose releases are only counted, which is fast.
class IdleSpawner : public GearSpawnerController {
    DESCRIBED_CLASS(IdleSpawner, GearSpawnerController)

public:
    ombrik::GearType GearType() const override { return GearType::Troop; }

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
