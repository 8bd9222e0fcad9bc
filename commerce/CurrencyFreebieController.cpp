#include "commerce/CurrencyFreebieController.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(CurrencyFreebieController)

}  // namespace ombrik
