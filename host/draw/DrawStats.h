#pragma once

namespace host {

// What drawing cost.
struct DrawStats {
  int draws = 0;
  int savedByBatching = 0;  // instances beyond the first of each draw
  int materialChanges = 0;
  int shadowCasters = 0;

  static const DrawStats& LastPicture();
  static int ShadersCompiled();  // variants, since the start

  // For the host's drawing.
  static DrawStats& Counting();
  static void EndPicture();
  static void CountCompile();
};

}  // namespace host
