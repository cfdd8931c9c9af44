#include "audio/timeline/tracks/LightControlTrack.h"

namespace TimelineExt {

REGISTER(LightControlClip);
REGISTER(LightControlTrack);

namespace {

void Give(host::Light& light, const LightValues& values) {
  light.Color(values.color), light.Intensity(values.intensity);
  light.BounceIntensity(values.bounceIntensity), light.Range(values.range);
}

void Add(LightValues& sum, const LightValues& values, float weight) {
  host::Vec4 color = sum.color.Vector() + values.color.Vector() * weight;
  sum.color = {color.x, color.y, color.z, color.w};
  sum.intensity += values.intensity * weight, sum.bounceIntensity += values.bounceIntensity * weight,
      sum.range += values.range * weight;
}

}  // namespace

class LightControlMixerBehaviour::Loan {
 public:
  explicit Loan(host::Light& light)
      : light(&light), own{light.Color(), light.Intensity(), light.BounceIntensity(), light.Range()} {}
  ~Loan() {
    if (light) Give(*light, own);
  }
  // That of all who have the light now.
  static std::shared_ptr<Loan> Of(host::Light& light) {
    static std::vector<std::weak_ptr<Loan>> all;
    std::erase_if(all, [](const auto& one) { return one.expired(); });
    for (const auto& one : all)
      if (auto loan = one.lock(); loan->light.get() == &light) return loan;
    auto loan = std::make_shared<Loan>(light);
    return all.emplace_back(loan), loan;
  }

  const Ref<host::Light> light;
  const LightValues own;
  int benders = 0;
};

void LightControlMixerBehaviour::Bend(bool bends) {
  if (loan_) loan_->benders += int(bends) - int(std::exchange(bends_, bends));
}

void LightControlMixerBehaviour::ProcessFrame(const FrameData&, host::Object* target) {
  auto* light = dynamic_cast<host::Light*>(target);
  if (!light) return;
  if (!loan_ || loan_->light.get() != light) loan_ = Loan::Of(*light);
  LightValues sum{{0, 0, 0, 0}, 0, 0, 0};
  float taken = 0;
  ForClips([&](int i, const LightValues& clip) { Add(sum, clip, InputWeight(i)), taken += InputWeight(i); });
  Bend(taken > 0);
  if (!bends_ && loan_->benders > 0) return;  // another timeline has it
  Add(sum, loan_->own, 1 - taken);
  Give(*light, sum);
}

}  // namespace TimelineExt
