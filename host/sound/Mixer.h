#pragma once
// Where all voices end up. It opens with the first of them, or ahead of them.
#include <span>

#include "host/base/Action.h"
#include "host/base/Math.h"

namespace host {

class Mixer {
 public:
  static constexpr int kRate = 48'000;

  // Before the first sound, in the background. Without speakers, or where the machine has none, the mix goes to Heard.
  static void OpenAhead(bool speakers);
  // Each frame's samples, left and right in turn, as many as the frame took on the clock.
  static Action<std::span<const float>>& Heard();

  // So many voices at a time, of players that name the pool, obey their time stretch.
  struct StretchPool {
    uint32_t id = 0;
    int voices = 0, channels = 2, maxRate = kRate;
  };
  static void AddStretchPool(const StretchPool& pool);

  static void Listener(const Vec3& position, const Quat& rotation);
  static void StopAll();
  static int VoiceCount();

 private:
  friend class Voice;
  static bool Open();
  static bool Live();  // whether speakers play it, at their own pace
  static void Update();
  static unsigned Reverb();
  static const StretchPool* FindPool(uint32_t id);
};

}  // namespace host
