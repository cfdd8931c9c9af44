/*
 * Registers two components with the host and binds the members of the first to field names; the
 * second has none.
 */
#include "diagnostics/debug/DebugSettings.h"

#include "host/objects/Fields.h"

REGISTER(DebugShadowDistance);
REGISTER(VlkModuleDebugger);

void DebugShadowDistance::Fields(host::FieldList& f) {
  f("MinShadowDistance", MinShadowDistance);
  f("MaxShadowDistance", MaxShadowDistance);
  f("MaxYPercent", MaxYPercent);
  f("ShadowDistanceWhenY0", ShadowDistanceWhenY0);
  f("CurrentYPercent", CurrentYPercent);
  f("SHOW_HERO_ID", SHOW_HERO_ID);
}
