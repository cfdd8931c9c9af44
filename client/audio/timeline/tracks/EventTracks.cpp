/*
 * Registers the clips and tracks of both event kinds.
 */
#include "audio/timeline/tracks/EventTracks.h"

namespace TimelineExt {

REGISTER(EventClip);
REGISTER(EventTrack);
REGISTER(TimelineEventClip);
REGISTER(TimelineEventTrack);

}  // namespace TimelineExt
