#include "collection/skilltree/SkillTreeViewController.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(SkillTreeViewController)

}  // namespace ombrik
