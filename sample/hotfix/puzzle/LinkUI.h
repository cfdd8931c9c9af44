#pragma once
// The battle around the puzzle, as small as it can be: six cards, five gauges, and a slime that takes what the chains throw.
#include "puzzle/view/InitLinkGame.h"
#include "ui/framework/UILogicBase.h"

namespace SlgGame::Hotfix {

class LinkUI : public VlkGame::UILogicBase {
 public:
  static constexpr const char* ScreenName = "UI-Link.prefab";
  using Game = Assets::AOTAssembly::Game::Link::InitLinkGame;

  // Before its first frame.
  void Begin(const std::string& level, int32_t seed);
  void EachFrame();
  // On and off: shows where a chain may start.
  void ToggleGuide();

  Action<const std::string&> Say;

 protected:
  void OnDestroyed() override;

 private:
  using Vec3 = host::Vec3;
  using Effect = const std::string&;
  static constexpr int kLife = 200, kFullGauge = 20;

  void Hook(bool on);
  host::Transform* Node(const std::string& path) const;
  void Advise();
  void OnWait();
  void OpenNewColor();
  void PlayCard(int card);
  void OnChain(const std::vector<int32_t>& codes, const std::string&);
  void OnChainLength(int32_t length);
  void OnLetGo(bool guided);
  void OnChainColor(int32_t equipType) { Highlight(equipType); }
  void OnChainDropped() { Highlight(0); }
  void Highlight(int32_t equipType);
  void Hit(int32_t equipType, int damage);
  void GrowBack();
  void ShowBars();

  // Effects, between points of the world.
  void Show(Effect asset, const Vec3& point, Func<void, host::GameObject*, const Func<void>& /*remove*/> shown);
  void OnAddUIEffect(Effect asset, host::GameObject* chip);
  void OnChipFlyEffect(Effect asset, int32_t chipId, const Vec3& from);
  void Throw(Effect asset, int32_t chipId, const Vec3& from, int damage);
  void OnFlyToStone(Effect asset, const Vec3& to, const Func<void>& arrived) { OnFlyFromCard(asset, 1, to, arrived); }
  void OnFlyFromCard(Effect asset, int32_t card, const Vec3& to, const Func<void>& arrived);

  Ref<Game> game_;
  std::map<uint64_t, std::unique_ptr<Velkin::Resources::GameObjectResource>> effects_;
  uint64_t lastEffect_ = 0;
  Vec3 boardScale_{0}, boardPlace_{0};
  int life_ = kLife;
  std::array<int, 5> gauges_{};
  bool waited_ = false, purpleIsNew_ = true, guided_ = false;
};

}  // namespace SlgGame::Hotfix
