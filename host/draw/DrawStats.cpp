/*
 * Keeps the numbers of the picture being drawn apart from the finished one's; EndPicture moves
 * them over, while the compile count runs on.
 */
#include "host/draw/DrawStats.h"

#include <utility>

namespace host {
namespace {

DrawStats counting, last;
int compiled = 0;

}  // namespace

const DrawStats& DrawStats::LastPicture() { return last; }
int DrawStats::ShadersCompiled() { return compiled; }
DrawStats& DrawStats::Counting() { return counting; }
void DrawStats::EndPicture() { last = std::exchange(counting, {}); }
void DrawStats::CountCompile() { ++compiled; }

}  // namespace host
