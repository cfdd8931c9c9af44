#pragma once
// The scaffold around a building that is being upgraded: its three clips are three stages of the work. The hot-update half keeps
// one control a building.
#include <array>
#include <memory>

#include "resources/handles/AnimObjectRes.h"

namespace SlgGame::CastleLegacy {

class CastleBuildingEffectControl : public host::Tracked {
 public:
  enum class eAnimationState : int32_t { None, Loading, Show, Hide };
  static constexpr int kWorkerSlots = 8;

  ~CastleBuildingEffectControl();

  // Under a parent of another name than the last, a new scaffold is loaded; the old one stays where it is.
  void ShowBuildingAnimation(host::GameObject* parent, const std::string& assetName, float scale, int /*workerCount*/,
                             float progress, const host::Vec3& position, Action<> complete);
  void ChangeBuildingAnimation(float progress);  // each stage plays once, until it is hidden
  void HideBuildingAnimation();
  void SetVisible(bool visible);
  void Destroy();  // the workers

  const std::array<Ref<host::GameObject>, kWorkerSlots>& WokerParentGos() const { return _workerParentGo; }
  std::vector<int32_t> GetRandomWorkerArray(int workerCount) const;  // distinct slots
  void RandomPlayWorkerAnimation(AnimObjectRes* worker, GameObjectRes* effect);
  void PlayWorkerAnimation();

 protected:
  // A worker's effect has his index.
  std::vector<std::unique_ptr<AnimObjectRes>> _workerModelList;
  std::vector<std::unique_ptr<GameObjectRes>> _workerEffectList;

 private:
  void OnScaffoldLoaded(host::GameObject& scaffold);
  void SetWorkersActive(bool active);
  Func<void> WorkStep() { return {this, &CastleBuildingEffectControl::PlayWorkerAnimation}; }

  std::string PREFAB_BUILDING_ANIMATION = "rz_cj_shengji5_5_scene.prefab";
  std::array<std::string, 3> ANIMATIONNAME{"rz_cj_shengji5_5_scene@anim01", "rz_cj_shengji5_5_scene@anim02",
                                           "rz_cj_shengji5_5_scene@anim03"};
  std::string LASTPARENTNAME;
  bool wanted_ = false;
  eAnimationState _animationState = eAnimationState::None;
  Ref<host::Animation> _animation;
  Ref<host::GameObject> _buildingAnimationGo;
  std::array<float, 3> _fProgeressValue{};  // where each stage ends
  std::array<bool, 3> _bPlayedAnimation{};
  std::array<Ref<host::GameObject>, kWorkerSlots> _workerParentGo;
  int _nAnimationIndex = 0;
};

}  // namespace SlgGame::CastleLegacy
