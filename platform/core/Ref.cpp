/*
 * Raises the error that dereferencing a null Ref ends in.
 */
#include "platform/core/Ref.h"

namespace ombrik {

void ThrowNullReference() { throw NullReferenceError("An absent or destroyed object was used."); }

}  // namespace ombrik
