/*
 * Counts the open scopes and flushes the preferences when the outermost one ends, so that nested
 * changes reach the disk together.
 */
#include "liveops/payments/OneFlush.h"

#include "platform/scene/Engine.h"
#include "platform/system/Preferences.h"

namespace ombrik::Tesker {

namespace {
int nesting = 0;
const ResetHook nestingReset([] { nesting = 0; });
}  // namespace

OneFlush::OneFlush() { ++nesting; }
OneFlush::~OneFlush() {
    if (--nesting == 0) Preferences::Flush();
}

}  // namespace ombrik::Tesker
