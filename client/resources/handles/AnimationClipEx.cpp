/*
 * Names the extra clips as fields for the host; AnimObjectRes adds them on demand.
 */
#include "resources/handles/AnimationClipEx.h"

REGISTER(AnimationClipEx);

void AnimationClipEx::Fields(host::FieldList& f) {
  f("ani1", ani1);
  f("ani1Name", ani1Name);
  f("ani2", ani2);
  f("ani2Name", ani2Name);
  f("ani3", ani3);
  f("ani3Name", ani3Name);
}
