/*
 * Sets the text once, on creation, with the environment in brackets; that part is the constant
 * Prod, not a value looked up.
 */
#include "lobby/VersionLabel.h"

#include "persistence/NakamaEnvironment.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"
#include "platform/system/Build.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(VersionLabel)

void VersionLabel::OnCreated() {
    Owner()->GetComponent<Text>()->SetText(
        Format("{0} ({1})", build::Version(), NakamaEnvironmentType::Prod));
}

}  // namespace ombrik
