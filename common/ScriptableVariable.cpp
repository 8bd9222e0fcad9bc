/*
 * Registers the inherited value in each concrete class, since the template has no description of
 * its own.
 */
#include "common/ScriptableVariable.h"

#include "platform/data/Describe.h"
#include "platform/draw/Material.h"
#include "platform/draw/Sprite.h"

namespace ombrik {

DESCRIBE(ColorScriptableVariable, _value)
DESCRIBE(MaterialScriptableVariable, _value)
DESCRIBE(SpriteScriptableVariable, _value)
DESCRIBE(StringScriptableVariable, _value)

}  // namespace ombrik
