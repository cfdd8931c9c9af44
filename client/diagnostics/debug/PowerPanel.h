#pragma once
#include <deque>

#include "host/canvas/Text.h"
#include "host/objects/Component.h"

namespace SlgGame {

// Battery, heat and processor speed, from the kernel's files. A number that can't be read is 0. Main thread only.
class Power {
 public:
  // The folder that stands for "/sys". Setting it forgets what was read once.
  static void Root(std::string folder);

  static float electricity();  // mA
  static float voltage();      // V; read once
  static int32_t capacity();   // mAh when full; read once
  // "zone:degrees" of the CPU and the GPU.
  static std::string temperature();
  static std::string gtemperature();
  static const std::vector<int32_t>& frequencys();  // MHz, one a processor
  // Devices tell mA or µA; from 10,000 on it is taken for the latter.
  static float ToMA(float value) { return std::abs(value) < 10'000 ? value : value / 1000; }
};

// Shows frame rate, response times, current and heat, sampled once a second.
class PowerPanel : public host::Component {
  DESCRIBE(PowerPanel, host::Component)

 public:
  static constexpr const char *UI_NAME = "UI-PowerPanel", *PREFAB_NAME = "Launch/LaunchUI/UI-PowerPanel";

  static void Show();
  static void Hide();
  static bool IsShow();

  Ref<host::Text> battery;
  void Fields(host::FieldList& fields) override;

 protected:
  unsigned Passes() const override { return host::kUpdate | host::kLateUpdate; }
  void Update() override;
  void LateUpdate() override;

 private:
  std::string _stringB, line_, tem, gtem;
  float e = 0, maxE = 0, ma5 = 0, ma10 = 0, smoothDelta_ = 0;
  double t = 0;
  std::deque<float> eHistroy, eMA10Histroy;
  std::vector<int32_t> f;
  int32_t FPS = 0;
};

}  // namespace SlgGame
