// Gears that only add to the score of their chain. They differ in their balancing values.

#include "board/gear/GearController.h"
#include "platform/data/Describe.h"

namespace ombrik {

// Each use defines a whole class and describes it. The return type needs its namespace, because
// inside the class the plain name finds the method GearType; before "::" the lookup passes over
// functions, so GearType::Producer works without it.
#define PRODUCTION_GEAR(Class, IsFreezable)                                       \
    class Class : public GearController {                                         \
        DESCRIBED_CLASS(Class, GearController)                                    \
    public:                                                                       \
        ombrik::GearType GearType() const override { return GearType::Producer; } \
        bool CanBeFrozen() const override { return IsFreezable; }                 \
    };                                                                            \
    DESCRIBE(Class)

// The one gear of this list that can't be frozen. A new gear needs just another line here.
PRODUCTION_GEAR(GearNegativeOneController, false)
PRODUCTION_GEAR(GearProductionOneController, true)
PRODUCTION_GEAR(GearProductionTwoController, true)
PRODUCTION_GEAR(GearProductionThreeController, true)
PRODUCTION_GEAR(GearProductionFourController, true)
PRODUCTION_GEAR(GearProductionFiveController, true)
PRODUCTION_GEAR(GearProductionSixController, true)
PRODUCTION_GEAR(GearProductionSevenController, true)

}  // namespace ombrik
