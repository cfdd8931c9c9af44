/*
 * Puts buttons over the village scene that start effects, switch render features and open a window
 * with a hero. Some switches belong to the show's own objects, but others are held by the renderer
 * features and would outlast it. Close therefore puts those back by hand before the base class
 * destroys the screen and the village.
 */
#include "game/APProvider.h"
#include "host/base/Format.h"
#include "host/canvas/Text.h"
#include "render/effects/CSMatColorIndensity.h"
#include "render/effects/CSPlayResourceCollect.h"
#include "render/effects/EffectMod.h"
#include "render/passes/BlendToRTAndBlur.h"
#include "render/passes/CardBattleBlackRenderFeature.h"
#include "render/passes/CurstomPostFeature.h"
#include "render/quality/QualityMod.h"
#include "sample/hotfix/looks/VillageShow.h"
#include "util/pools/SafeHandler.h"

using host::GameObject;
using RadialBurPost::CurstomPostFeature;

namespace SlgGame::Hotfix {
namespace {

// The renderer feature itself, not a copy: what the buttons flip here stays flipped until Close
// clears it.
CurstomPostFeature& Post() {
  return static_cast<CurstomPostFeature&>(*QualityMod::Inst().FindRendererFeature(TypeOf<CurstomPostFeature>()));
}

class EffectsShow : public VillageShow {
 public:
  void Open() override {
    VillageShow::Open();
    screen_ = MakeScreen("LooksScreen.prefab");
    iris_ = screen_->AddComponent<CurstomPostFeatureControlleguodu>();
    iris_->animationCurve = {{{0, 1.1f, -2, -2}, {0.9f, 0}}};
    Button("Attack", {this, &EffectsShow::Attack});
    Button("Collect", {this, &EffectsShow::Collect});
    Button("Black-white", {this, [] { Post().heibai.IsActive ^= true; }});
    Button("Radial blur", {this, [] { Post().radiaBur.IsActive ^= true; }});
    Button("Iris", {this, [this] { iris_->isActive = true; }});
    Button("Shimmer", {this, [this] { Shimmer(Toggle("Heat")); }});
    Button("Darken", {this, [] { CardBattleBlackRenderFeature::isEnabled ^= true; }});
    Button("Glass", {this, [this] { Glass(!Widget("Glass")->ActiveSelf()); }});
    Button("Hero", {this, [this] { Window(!hero_); }});
  }

  void Close() override {
    // Window and Glass look for their widgets on the screen, so they need it to exist and must run
    // before VillageShow::Close destroys it.
    if (screen_) {
      Window(false);
      Glass(false);
    }
    Shimmer(false);
    CardBattleBlackRenderFeature::isEnabled = Post().heibai.IsActive = Post().radiaBur.IsActive = Post().Heipingguodu.IsActive =
        false;
    for (auto& effect : playing_) EffectMod::Inst().UnPlayEffectHandler(effect);
    VillageShow::Close();
  }

  // True if there was a window to close, so the caller knows that the request was used up here.
  bool CloseDialog() override { return hero_ && (Window(false), true); }

 private:
  GameObject* Widget(const char* path) const { return screen_->transform()->Find(path)->gameObject(); }

  void Attack() {
    constexpr int kBurst = 9001, kBlast = 9002, kBurn = 9003;
    // Drops the handles of effects that have ended, so repeated attacks don't let the list grow
    // without end. Close stops what is left.
    std::erase_if(playing_, [](auto& effect) { return !effect || !effect->IsValid(); });
    for (auto [id, place] : {std::pair(kBurst, host::Vec3(0, 3.5f, 1)), {kBlast, {0, 0.6f, 3}}, {kBurn, {-8.4f, 0.15f, -7}}})
      playing_.push_back(EffectMod::Inst().PlayEffectHandler(id, place, 0));
    Say("The hall is attacked");
  }

  void Collect() {
    constexpr int kCoins = 14;
    // The pulse on the mine runs until the coin animation calls StopColorWave through the second
    // callback below.
    auto* pulse = Part("Mine")->GetComponent<CSMatColorIndensity>();
    pulse->StartColorWave(1, 1.7f, 4);
    gold_ += 100 * kCoins;  // at once: another collection takes this one's place, and its callback
    // Reads gold_ when it runs, not when it is made. After two quick collections from zero, one
    // surviving callback still shows 2800, twice 14 coins of 100.
    auto counted = [this] { Widget("Counter/Gold")->GetComponent<host::Text>()->text(ToText(gold_)); };
    Widget("Coins")->GetComponent<CSPlayResourceCollect>()->PlayAnimation(
        Widget("Counter/Icon"), Part("Mine"), {this, counted}, {pulse, &CSMatColorIndensity::StopColorWave}, kCoins, 0, 0);
    Say("The mine pays");
  }

  // Both features go on and off together. The button passes the new state of the Heat object, so
  // object and features agree.
  static void Shimmer(bool on) {
    for (const char* feature : {"EffectMask", "AirDistortion"}) QualityMod::Inst().EnableRendererFeature(feature, on);
  }

  void Glass(bool on) {
    Widget("Glass")->SetActive(on);
    QualityMod::Inst().EnableRendererFeature("UIBlur", on);
  }

  // Opens or closes the hero's window and brings everything that depends on it along: the
  // backdrop, the title, the frame rate provider and the role light. Closing it when it isn't open
  // is allowed, and Close relies on that.
  void Window(bool open) {
    using State = BlendToRTAndBlur::State;
    auto* backdrop = Widget("Window")->GetComponent<BlendToRTAndBlur>();
    backdrop->state = open ? State::DisableAndBlur : State::NormalRender;
    backdrop->ImmediatelyStateChange(false);
    Widget("Window/Title")->SetActive(open);
    // The provider may not exist, and the window works without it.
    if (APProvider* provider = APProvider::Instance()) provider->UIMode(open);
    // Before a new one is made, so that there is never more than one hero. Make keeps its own
    // record of each, which LooksShow::Close uses to release the asset.
    host::DestroyNow(hero_);
    if (open) {
      hero_ = Make("Hero.prefab");
      Say("The scene rests. Drag the hero, or tilt the device");
    } else {
      // The light setting is global and doesn't go with the hero.
      EndRoleLight();
      Say("The scene goes on");
    }
  }

  Ref<GameObject> screen_, hero_;
  Ref<CurstomPostFeatureControlleguodu> iris_;
  std::vector<EffectMod::Handle> playing_;
  int gold_ = 0;
};

SHOWCASE("Effects", EffectsShow);

}  // namespace
}  // namespace SlgGame::Hotfix
